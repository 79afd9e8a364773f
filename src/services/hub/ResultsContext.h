#pragma once

#include "services/hub/AccountContext.h"

namespace Dravelin {

/// The account on the Main role, for results, competitions and stickers.
struct ResultsContext : AccountContext {
    explicit ResultsContext(const AccountContext& account) : AccountContext(account) {}
    static std::optional<ResultsContext> ReadCurrent() { return ReadFor<ResultsContext>(EndpointId::Main); }
};

} // namespace Dravelin
