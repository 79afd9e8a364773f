#pragma once

#include "localserver/service/Services.h"
#include "protocol/records/PersonalAchievements.h"

namespace Dravelin::Local {

/// Answers the calls about a player's own achievements, which follow from the account's counters. A claim and its gems
/// are stored in one step.
class AchievementService : public QObject {
public:
    explicit AchievementService(Services& services);

    /// All achievements, as they stand for this account.
    QList<PersonalAchievement> Of(const Account& account) const;

private:
    Response Claim(Account& account, int id);
    const AchievementReceipt* FindClaim(const Account& account, int id) const;
    void Keep(const Account& account, const PersonalAchievement& achievement);

    Services& m_services;
    /// Of all accounts, oldest first.
    QList<AchievementReceipt> m_claims;
};

} // namespace Dravelin::Local
