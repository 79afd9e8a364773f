#pragma once

#include "protocol/messages/MessageType.h"

#include <QMap>
#include <QStringList>

#include <functional>
#include <memory>

namespace Dravelin::Local {

class Room;
class Steering;

/// What a player does in a game and its results tell of.
struct GameDeed {
    enum class Kind { Like, DisLike, Support, Hate, Challenge, Defence, DefenceVote, ExitVote, DangVote, Ability };

    Kind kind;
    int seat = 0;
    int target = -1;
    /// The results' name for it.
    QString ability;
};

/// The game that runs in a local room, which owns it from the start to the room's end. It reads the seats, the
/// scenario and the clocks from the room, speaks through Room::Tell and Room::TellAll, keeps time with `Timer`s, and
/// ends with Room::FinishGame after it has sent winner, works and awards.
class RoomGame {
public:
    virtual ~RoomGame() = default;

    /// The role of every player seat. The room then announces the start, and calls Begin.
    virtual QMap<int, int> DealRoles() = 0;
    virtual void Begin() = 0;
    /// A command from a person on a player's or moderator's seat, or from an administrator who watches. Its parameters
    /// are not checked. The room passes on likes, dislikes and emoji by itself. An `InteractionReply` comes from every
    /// viewer, and also after the game's end.
    virtual void OnCommand(int seat, MessageGameType type, const QStringList& Params) = 0;
    /// A player has come back, or a viewer has come in, and has the member list: tell that id the snapshot and
    /// whatever is on offer to it.
    virtual void OnReturned(int id) = 0;
    /// The member on that seat is about to be thrown out, and cannot come back.
    virtual void OnRemoved(int /*seat*/) {}
    /// By which the room's moderators see and steer it. Null when they cannot.
    virtual Steering* Management() { return nullptr; }
};

/// Called while the room is still in its lobby, so it may seat more simulated members. Null refuses the start.
using RoomGameFactory = std::function<std::unique_ptr<RoomGame>(Room&)>;

} // namespace Dravelin::Local
