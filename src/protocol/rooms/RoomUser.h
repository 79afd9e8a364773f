#pragma once

#include "protocol/rooms/ClientProfile.h"

#include <memory>

namespace Dravelin {

/// A member of a room, as it travels in JSON. A text that came as null is empty.
struct RoomUser {
    int IdInRoom = -1;
    QString Username;
    /// May hold rich-text markup.
    QString DisplayName;
    bool IsMicOpen = false;
    int AccType = 0;
    QString GroupName;
    /// JSON text of r, g, b and a.
    QString GroupColor;
    std::optional<int> GroupCode;
    int AvatarIndex = 0;
    int AvatarFrameIndex = 0;
    int TombstoneIndex = 0;
    /// Attached by the client; absent in a room without client profiles. It stays the same object until it changes.
    std::shared_ptr<const Dravelin::ClientProfile> ClientProfile;

    bool operator==(const RoomUser&) const = default;
    bool IsNamed(const QString& username) const { return Username.compare(username, Qt::CaseInsensitive) == 0; }

    RECORD(IdInRoom, Username, DisplayName, IsMicOpen, AccType, GroupName, GroupColor, GroupCode, AvatarIndex,
           AvatarFrameIndex, TombstoneIndex)
};

} // namespace Dravelin
