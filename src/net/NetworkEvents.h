#pragma once

#include "protocol/messages/MessageType.h"
#include "protocol/rooms/RoomDetails.h"
#include "protocol/rooms/RoomUser.h"

#include <QObject>

// What the links tell the screens. NetworkManager owns one of each set for as long as it lives, so a screen connects
// once. Every signal is emitted on the main thread, in the order in which the messages arrived, after the manager's
// state was brought up to date. NetworkManager::told brings what the links have to say to the player.

namespace Dravelin {

/// For the room list and the pages beside it.
class LobbyEvents : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

signals:
    /// The lobby link was opened, accepted, lost, given up or ended: see NetworkManager::LobbyState.
    void stateChanged();
    /// NetworkManager::rooms has changed, or what the server says of them beside it.
    void roomsChanged();
    /// The room was made and paid for, maybe long after it was asked for.
    void roomCreated();
    /// The room that was asked for is not made, or its answer is awaited no longer. It may still turn out to be made.
    void roomRefused();
    void userSearchAnswered(const QString& byUsername, const QString& byDisplayName);
};

/// For the table and the room lobby.
class RoomEvents : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

signals:
    /// A link to this room is being opened, by any way. Its background id is not checked.
    void roomChosen(const Dravelin::RoomDetails& room);
    /// Time to bind and show the lobby panel, once a link: a custom room accepted the login (the player has no seat
    /// yet), or a matchmaker room gave the seat. The member list follows.
    void lobbyEntered(const Dravelin::RoomDetails& room);
    /// A room that the matchmaker offered accepted the login: time to call JoinRoom.
    void matchRoomAuthenticated();
    /// The player got a seat, got it back, was moved, or stood up (-1).
    void ownSeatChanged(int seat);
    /// The player was admitted as a viewer.
    void viewerAdmitted(int viewerId);

    /// NetworkManager::users and gods were replaced. Comes in every phase.
    void membersListed();
    void memberAdded(const Dravelin::RoomUser& member);
    void memberRemoved(const Dravelin::RoomUser& member);
    /// A member's link is gone, the place being kept, or has come back.
    void memberLinkChanged(int seat, bool isDown);
    /// The client profile of some member has changed.
    void profilesChanged();

    /// The room does not do what was asked, but does not say what that was; or the link was lost, and the room may not
    /// have heard it. The player has been told so.
    void requestRejected();
    /// `id` is a seat or a viewer id. The text is the player's own: show it as plain text.
    void chatReceived(int id, const QString& text);
    void moderatorSaid(const QString& text);
    /// Reactions outside a game; during one they are game commands. The id may have no card.
    void liked(int id);
    void disliked(int id);
    void handRaised(int id);
    void emojiShown(int id, int emojiId);
    void microphoneChanged(int id, bool isOpen);
    void microphoneRightChanged(int id, bool isAllowed);
    /// A moderator has chosen the gain of the player's own microphone.
    void ownMicrophoneBoosted(bool isBoosted);

    /// A lock, the night switch, the voice group or a chat block has changed: see RoomState.
    void controlsChanged();
    void viewerCountChanged(int watching, int total);
    /// NetworkManager::gameMode, the link's details and the stored last game already hold it.
    void scenarioChanged(int scenario);
    void banListReceived(const QStringList& usernames);
    void peersListed(const QList<Dravelin::RoomUser>& peers);

    /// The player's own link dropped and is being made again, or is back.
    void ownLinkChanged(bool isDown);
    /// The room link has ended, for whatever reason, and the room's state is empty again. Once a link.
    /// `wasAwaited` when it was a game to watch that had not shown yet: the player may be anywhere.
    void left(bool wasAwaited);
};

/// For the game board.
class GameEvents : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

signals:
    /// The phase is Game, and RoleIndex, rolesInGame, users, gods and ViewGameMode hold this game's values. Prepare the
    /// board inside this call: the first command may follow at once.
    void gameStarted();
    /// The player comes back to a running game, or begins to watch one: prepare the board as for gameStarted, but
    /// without a role reveal; a snapshot follows. A link that only dropped and came back does not repeat it.
    void gameResumed();
    /// Run it inside this call, or it loses its place among the other messages. The parameters are not checked.
    void gameCommand(Dravelin::MessageGameType type, const QStringList& Params);
    void gameFinished();
    /// The server gave the player another role in the running game; RoleIndex holds it.
    void ownRoleChanged();
    /// The player came back to the room, and its game is over: no snapshot has come. Leaving the room forgets the game.
    void gameGone();
    /// The link is up, but the room has left questions unanswered for a while; or it has spoken again.
    void roomSilent(bool isSilent);
};

} // namespace Dravelin
