#pragma once

#include "results/ranking/LeaderboardClient.h"
#include "services/hub/AccountContext.h"

namespace Dravelin::Ranking {

struct LeaderboardContext : AccountContext {
    explicit LeaderboardContext(const AccountContext& account) : AccountContext(account), Client(account.Backend()) {}
    static std::optional<LeaderboardContext> ReadCurrent() { return ReadFor<LeaderboardContext>(EndpointId::Main); }

    LeaderboardClient Client;
};

} // namespace Dravelin::Ranking
