#pragma once

#include "guide/client/GuideClient.h"
#include "services/hub/AccountContext.h"

namespace Dravelin::Guide {

struct GuideContext : AccountContext {
    explicit GuideContext(const AccountContext& account) : AccountContext(account), Client(account.Backend()) {}
    static std::optional<GuideContext> ReadCurrent() { return ReadFor<GuideContext>(EndpointId::Main); }

    GuideClient Client;
};

} // namespace Dravelin::Guide
