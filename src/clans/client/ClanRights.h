#pragma once

#include "api/ApiResult.h"
#include "protocol/records/ClanFeatures.h"

namespace Dravelin::Clans {

/// What the signed-in account may do to the other members of a clan. The service decides; this only spares the player
/// buttons that it would refuse.
struct ClanRights {
    /// As the page of members has it.
    std::optional<ClanMembership> Viewer;
    bool IsStaff = false;

    bool IsViewer(const ClanMembership& member) const { return Viewer && Viewer->UserId == member.UserId; }
    bool CanRemove(const ClanMembership& member) const;
    bool CanChangeRank(const ClanMembership& member) const;
};

/// Says a failure of the clan service to the player.
QString ErrorText(const ApiError& error);
QString RemovalStatus(const ApiResult<int>& result);
QString RankChangeStatus(const ApiResult<int>& result);

} // namespace Dravelin::Clans
