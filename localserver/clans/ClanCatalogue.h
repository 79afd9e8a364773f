#pragma once

#include "localserver/clans/ClanEntry.h"

namespace Dravelin::Local {

/// What every clan can reach with the minutes that its members play.
struct ClanAchievement {
    int Id = 0;
    int Scope = 1;
    QString Code;
    QString Series = "ClanMinutes";
    QString Title;
    int Stage = 1;
    qint64 RequiredValue = 1;
    QList<ClanReward> Rewards;

    RECORD(Id, Scope, Code, Series, Title, Stage, RequiredValue, Rewards)

    ClanClaim ClaimBy(int clanId, qint64 claimId, const QDateTime& when) const {
        return {.Id = claimId,
                .OwnerId = clanId,
                .AchievementId = Id,
                .Code = Code,
                .Title = Title,
                .ClaimedAtUtc = when,
                .Rewards = Rewards};
    }
};

/// Its stages in order, with the ids 1 to 12.
const QList<ClanAchievement>& ClanCatalogue();

} // namespace Dravelin::Local
