#pragma once

#include "core/Question.h"

#include <QString>

#include <optional>

namespace Dravelin {

/// Where the player stands, as the network knows it.
struct RoomPresence {
    bool inRunningGame = false;
    bool viewer = false;
    /// None, or negative, without a place in a room.
    std::optional<int> idInRoom;
};

/// Rules that several screens share.
class UiAccessRules {
public:
    static inline Question<RoomPresence()> presence;

    static bool CanDeleteRoom(int access, const QString& actor, const QString& creator);
    /// A seated player may not chat in private while the game runs.
    static bool PrivateChatBlocked();
    /// Whether private chat may open; if not, tells the player why.
    static bool CheckPrivateChat();
};

} // namespace Dravelin
