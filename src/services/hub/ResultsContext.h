#pragma once

#include "services/hub/AccountContext.h"
#include "services/hub/ResultsClient.h"

namespace Dravelin {

/// The account on the Main role, for results, competitions and stickers.
struct ResultsContext : AccountContext {
    explicit ResultsContext(const AccountContext& account) : AccountContext(account), Client(account.Backend()) {}
    static std::optional<ResultsContext> ReadCurrent() { return ReadFor<ResultsContext>(EndpointId::Main); }

    ResultsClient Client;
};

} // namespace Dravelin
