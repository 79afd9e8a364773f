#pragma once

#include "protocol/rooms/RoomUser.h"

namespace Dravelin {

/// The client profiles that one link has received. A profile stays the same object until its content changes.
class ClientProfileState {
public:
    using Profile = std::shared_ptr<const ClientProfile>;

    /// The server has answered the hello.
    bool Supported = false;
    std::optional<ClientProfile> Self;

    /// Returns whether the members' profiles have changed.
    bool Apply(const ClientProfilePacket& state);
    /// The profile of that seat and user name; null when there is none.
    Profile Find(const RoomUser& member) const;

private:
    QList<Profile> m_members;
};

} // namespace Dravelin
