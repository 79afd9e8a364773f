#pragma once

#include "protocol/records/Clan.h"

#include <QUuid>

namespace Dravelin::Local {

struct ClanReward {
    static constexpr int Diamonds = 1;
    static constexpr int Quotas = 3;
    static constexpr int Honour = 4;

    int RewardType = Diamonds;
    qint64 Amount = 0;
    QString Title;

    RECORD(RewardType, Amount, Title)
};

/// An achievement that the clan has claimed: its row, and the receipt.
struct ClanClaim {
    qint64 Id = 0;
    int Scope = 1;
    int OwnerId = 0;
    int AchievementId = 0;
    QString Code;
    QString Title;
    QDateTime ClaimedAtUtc;
    QList<ClanReward> Rewards;

    RECORD(Id, Scope, OwnerId, AchievementId, Code, Title, ClaimedAtUtc, Rewards)
};

struct ClanEvent {
    qint64 Id = 0;
    QString EventType;
    std::optional<int> ActorUserId;
    std::optional<int> TargetUserId;
    std::optional<qint64> Amount;
    QString AchievementTitle;
    QDateTime CreatedAtUtc;

    RECORD(Id, EventType, ActorUserId, TargetUserId, Amount, AchievementTitle, CreatedAtUtc)
};

/// What the treasury has gained, or lost; of a transfer also the receipt.
struct TreasuryMove {
    qint64 Id = 0;
    int ClanId = 0;
    QString SourceType;
    std::optional<int> ActorUserId;
    std::optional<int> TargetUserId;
    qint64 Amount = 0;
    QDateTime CreatedAtUtc;
    std::optional<QUuid> OperationId;

    RECORD(Id, ClanId, SourceType, ActorUserId, TargetUserId, Amount, CreatedAtUtc, OperationId)
};

/// The right to make one member a special user.
struct VipQuota {
    enum { Unused, Lent, Used, Removed };

    qint64 Id = 0;
    int State = Unused;
    int ReturnCount = 0;
    QString SourceType;
    std::optional<QDateTime> AvailableAfterUtc;

    bool IsAvailable(const QDateTime& now) const {
        return State == Unused && (!AvailableAfterUtc || *AvailableAfterUtc <= now);
    }

    RECORD(Id, State, ReturnCount, SourceType, AvailableAfterUtc)
};

/// A quota that a member has got, and the receipt of it.
struct VipAssignment {
    enum { Temporary, Settled, TakenBack };

    qint64 Id = 0;
    int ClanId = 0;
    int UserId = 0;
    qint64 QuotaUnitId = 0;
    QString SourceType;
    int State = Temporary;
    QDateTime GrantedAtUtc;
    std::optional<QDateTime> VestsAtUtc;
    std::optional<int> ActorUserId;
    std::optional<QUuid> OperationId;

    RECORD(Id, ClanId, UserId, QuotaUnitId, SourceType, State, GrantedAtUtc, VestsAtUtc, ActorUserId, OperationId)
};

struct ClanDay {
    /// "yyyy-MM-dd".
    QString BusinessDate;
    int GameCount = 0;
    qint64 GameSeconds = 0;
    int QualifiedGames = 0;
    bool ActivityPointAwarded = false;

    RECORD(BusinessDate, GameCount, GameSeconds, QualifiedGames, ActivityPointAwarded)
};

/// Null when none is the player's.
auto RowIn(auto& members, int userId) {
    const auto row = std::ranges::find(members, userId, &tblClansMembers::userID);
    return row == members.end() ? nullptr : &*row;
}

/// A clan with all that belongs to it. The lists stand oldest first, but for its members and messages.
struct ClanEntry {
    /// The lower, the higher.
    enum Rank { Creator, Leader, CoLeader, Special, Senior, Ordinary, Outsider };
    enum JoinType { Open, Closed, ByRequest };
    static constexpr int Joined = 1;

    /// Its members, and those who ask to be, stand newest first.
    Clan clan;
    QList<ClanMessage> messages;
    /// When the name was chosen; the samples have had theirs for ever.
    std::optional<QDateTime> namedAt;
    /// Grows whenever the list of members changes.
    qint64 revision = 0;
    qint64 diamonds = 0;
    QList<TreasuryMove> moves;
    QList<ClanEvent> events;
    QList<VipQuota> quotas;
    QList<VipAssignment> assignments;
    QList<ClanClaim> claims;
    QList<ClanDay> days;

    RECORD(clan, messages, namedAt, revision, diamonds, moves, events, quotas, assignments, claims, days)

    /// Of a member or of somebody who asks to be one; null for anybody else.
    const tblClansMembers* RowOf(int userId) const { return RowIn(clan.ClansMembers, userId); }
    tblClansMembers* RowOf(int userId) { return RowIn(clan.ClansMembers, userId); }
    int RankOf(int userId) const {
        const tblClansMembers* row = RowOf(userId);
        return row && row->joinedRequested == Joined ? row->userType : int(Outsider);
    }
    bool HasMember(int userId) const { return RankOf(userId) != Outsider; }
    /// Those who have joined, or those who ask to.
    QList<tblClansMembers> Rows(bool joined) const {
        QList<tblClansMembers> rows = clan.ClansMembers;
        rows.removeIf([joined](const tblClansMembers& row) { return (row.joinedRequested == Joined) != joined; });
        return rows;
    }
};

} // namespace Dravelin::Local
