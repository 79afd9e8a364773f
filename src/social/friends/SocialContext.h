#pragma once

#include "services/hub/AccountContext.h"
#include "social/friends/SocialClient.h"

namespace Dravelin::Social {

struct SocialContext : AccountContext {
    explicit SocialContext(const AccountContext& account) : AccountContext(account), Client(account.Backend()) {}
    static std::optional<SocialContext> ReadCurrent() { return ReadFor<SocialContext>(EndpointId::Social); }

    SocialClient Client;
};

} // namespace Dravelin::Social
