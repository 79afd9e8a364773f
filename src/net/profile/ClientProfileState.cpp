#include "net/profile/ClientProfileState.h"

namespace Dravelin {

bool ClientProfileState::Apply(const ClientProfilePacket& state) {
    Supported = true;
    Self = state.Self;
    QList<Profile> members;
    for (const ClientProfile& profile : state.Members) {
        const auto known = std::ranges::find_if(m_members, [&](const Profile& held) { return *held == profile; });
        members.append(known != m_members.end() ? *known : std::make_shared<const ClientProfile>(profile));
    }
    return std::exchange(m_members, members) != members;
}

ClientProfileState::Profile ClientProfileState::Find(const RoomUser& member) const {
    const auto found = std::ranges::find_if(m_members, [&](const Profile& profile) {
        return profile->IdInRoom == member.IdInRoom && member.IsNamed(profile->Username);
    });
    return found != m_members.end() ? *found : nullptr;
}

} // namespace Dravelin
