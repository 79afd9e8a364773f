#pragma once

#include "results/achievements/AchievementClient.h"
#include "services/hub/AccountContext.h"

namespace Dravelin::Achievements {

struct AchievementContext : AccountContext {
    explicit AchievementContext(const AccountContext& account) : AccountContext(account), Client(account.Backend()) {}
    static std::optional<AchievementContext> ReadCurrent() { return ReadFor<AchievementContext>(EndpointId::Main); }

    AchievementClient Client;
};

} // namespace Dravelin::Achievements
