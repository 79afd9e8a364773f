#pragma once

#include "protocol/records/Clan.h"
#include "protocol/records/ClanFeatures.h"

namespace Dravelin::Clans {

/// How the signed-in player stands to clans, by what the client knows. The backend decides; this only spares the player
/// buttons that it would refuse.
class ClanStanding {
public:
    /// The first member row of one's own clan is one's own. It may be that of a request which nobody has answered.
    ClanStanding(const std::optional<Clan>& own, int accessType);
    static ClanStanding Current();

    bool HasClan() const { return m_clan != 0; }
    bool HasFounded() const { return HasClan() && m_rank == ClanMembership::Creator; }
    bool IsOwn(const Clan& clan) const { return HasClan() && clan.id == m_clan; }
    /// The player has asked to join the own clan, and nobody has answered yet.
    bool IsAsking() const { return m_rank != NoRank && !m_hasJoined; }
    bool MayJoin() const { return !HasClan() && !m_isStaff; }
    /// The player could ask to join it, but for another clan.
    bool IsTakenElsewhere(const Clan& clan) const { return HasClan() && !m_isStaff && !IsOwn(clan); }
    bool MayLeave(const Clan& clan) const { return IsOwn(clan) && m_rank != ClanMembership::Creator; }
    /// The player may change the clan itself, and decide who joins it.
    bool MayManage(const Clan& clan) const { return m_isStaff || (IsOwn(clan) && IsLeader()); }
    bool MayOpenBoard(const Clan& clan) const { return m_isStaff || (IsOwn(clan) && m_hasJoined); }
    /// The player may change the member's rank, or remove the member.
    bool MayChange(const tblClansMembers& member) const;
    /// The player may delete what others have written on the board.
    bool MayDeleteMessages() const { return m_isStaff || IsLeader() || m_rank == ClanMembership::CoLeader; }
    /// Most players see a name only once it has been approved.
    bool SeesEveryName() const { return m_isStaff || IsLeader(); }

private:
    static constexpr int NoRank = -1;

    bool IsLeader() const { return m_rank == ClanMembership::Creator || m_rank == ClanMembership::Leader; }

    int m_clan = 0;
    int m_rank = NoRank;
    bool m_hasJoined = false;
    bool m_isStaff;
};

} // namespace Dravelin::Clans
