#pragma once

#include "protocol/AccessType.h"
#include "protocol/rooms/GameKinds.h"

#include <QFlags>
#include <QString>

#include <optional>

namespace Dravelin {

/// What the player panel can offer. Actions that are always offered together are one.
enum class PlayerAction {
    Report = 1 << 0,
    MicClose = 1 << 1,
    MicRights = 1 << 2,
    Remove = 1 << 3,
    Kick = 1 << 4,
    Unjoin = 1 << 5,
    MakeModerator = 1 << 6,
    DismissModerator = 1 << 7,
    VoiceGroup = 1 << 8,
    BlockChat = 1 << 9,
    ChangeSeat = 1 << 10,
    BoostAndAge = 1 << 11,
    TimedBan = 1 << 12,
    KillAndRevive = 1 << 13,
};
Q_DECLARE_FLAGS(PlayerActions, PlayerAction)
Q_DECLARE_OPERATORS_FOR_FLAGS(PlayerActions)

/// The local player's standing in a room, and what it allows towards the other members.
struct RoomStanding {
    int accType = AccessType::Ordinary;
    bool isCreator = false;
    /// Listed among the moderators.
    bool isModerator = false;
    /// Listed among the other members.
    bool isSeated = false;
    bool isJoined = false;
    /// Somebody leads the room, who hears complaints during a game in place of reports.
    bool roomHasModerator = false;
    int ownSeat = Seats::None;

    static RoomStanding OfLocalPlayer();

    PlayerActions ActionsOn(int target, Phase phase) const;
};

/// Why an account of that access type may not hand out this timed ban; none if it may.
std::optional<QString> TimedBanRefusal(int accType, const QString& hours, const QString& reason);

} // namespace Dravelin
