#pragma once

#include "core/Task.h"
#include "protocol/records/Clan.h"

namespace Dravelin::Clans {

/// What the panel of a member asks of the newer clan window, where the scene has one.
class IMemberActions {
public:
    virtual ~IMemberActions() = default;
    virtual void SelectMember(const tblClansMembers& member) = 0;
    /// Brings the member to this rank, or without one out of the clan.
    virtual Task<> ChangeMembership(tblClansMembers member, std::optional<int> rank) = 0;
};

} // namespace Dravelin::Clans
