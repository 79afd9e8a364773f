#include "clans/pages/ClanStanding.h"

#include "protocol/AccessType.h"
#include "settings/AccountMark.h"
#include "settings/GameState.h"

namespace Dravelin::Clans {

ClanStanding::ClanStanding(const std::optional<Clan>& own, int accessType)
    : m_clan(own ? std::max(own->id, 0) : 0), m_isStaff(accessType >= AccessType::GameManager) {
    if (!own || own->ClansMembers.isEmpty())
        return;
    const tblClansMembers& membership = own->ClansMembers.first();
    m_rank = membership.userType;
    m_hasJoined = membership.joinedRequested == ClanMembership::Accepted;
}

ClanStanding ClanStanding::Current() {
    return {GameState::instance->clan, CachedAccount().AccType};
}

bool ClanStanding::MayChange(const tblClansMembers& member) const {
    const bool isManager = m_isStaff || (member.clanID == m_clan && IsLeader());
    return isManager && m_rank != NoRank && m_rank < member.userType;
}

} // namespace Dravelin::Clans
