#pragma once

#include "protocol/rooms/GameKinds.h"
#include "protocol/rooms/RoomUser.h"

#include <QSet>

#include <ranges>
#include <span>

namespace Dravelin {

/// What the client knows of the room it is in. The room link writes it; it is empty outside a room.
struct RoomState {
    /// The members on the player seats and on the further seats from 18 up.
    QList<RoomUser> users;
    /// The members on the moderator seats 16 and 17.
    QList<RoomUser> gods;

    bool LockMic = false;
    bool LockJoin = false;
    bool LockEmoji = false;
    bool LockChat = false;
    bool LockViewerChat = false;
    /// The moderators' night switch of the lobby.
    bool IsNight = false;
    bool VoipGroupEnabled = false;
    QSet<int> voipGroup;
    /// The seats that may not write in the chat.
    QSet<int> chatBlocked;

    /// The player only watches.
    bool ViewGameMode = false;
    int RoleIndex = -1;
    QList<int> rolesInGame;

    bool RoomHasGod() const { return !gods.isEmpty(); }
    auto Members() { return std::array{std::span(users), std::span(gods)} | std::views::join; }
    /// Null when there is none; valid until the next message is handled. Names match in any letter case.
    RoomUser* MemberAt(int seat);
    RoomUser* MemberNamed(const QString& username);
    /// Takes the place of whoever had that seat or that name.
    void PutMember(const RoomUser& member);
    std::optional<RoomUser> TakeMember(const QString& username);
};

} // namespace Dravelin
