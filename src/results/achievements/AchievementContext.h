#pragma once

#include "results/achievements/AchievementClient.h"
#include "services/hub/AccountContext.h"

namespace Dravelin::Achievements {

struct AchievementContext : AccountContext {
    explicit AchievementContext(const AccountContext& account) : AccountContext(account), Client(account.Transport) {}
    static std::optional<AchievementContext> ReadCurrent() { return ReadFor<AchievementContext>(EndpointId::Main); }

    /// Reads the account's gems and type again, as after a claim, and puts them into its record. False when they cannot
    /// be read, or others keep changing the record meanwhile. Waits for its `GemTurn`.
    Task<bool> RefreshProfile(CancellationToken ct) const;

    AchievementClient Client;
};

} // namespace Dravelin::Achievements
