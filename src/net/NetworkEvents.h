#pragma once

#include "protocol/messages/MessageType.h"
#include "protocol/rooms/RoomDetails.h"
#include "protocol/rooms/RoomUser.h"

#include <QObject>

// What the links tell the screens. NetworkManager owns one of each set for as long as it lives, so a screen connects
// once. Every signal is emitted on the main thread, in the order in which the messages arrived, after the manager's
// state was brought up to date. NetworkManager::Told brings what the links have to say to the player.

namespace Dravelin {

/// For the room list and the pages beside it.
class LobbyEvents : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

signals:
    /// The lobby link was opened, accepted, lost, given up or ended: see NetworkManager::LobbyState.
    void StateChanged();
    /// NetworkManager::rooms has changed, or what the server says of them beside it.
    void RoomsChanged();
    /// The room was made and paid for, maybe long after it was asked for.
    void RoomCreated();
    /// The room that was asked for is not made, or its answer is awaited no longer. It may still turn out to be made.
    void RoomRefused();
    void UserSearchAnswered(const QString& byUsername, const QString& byDisplayName);
};

/// For the table and the room lobby.
class RoomEvents : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

signals:
    /// A link to this room is being opened, by any way. Its background id is not checked.
    void RoomChosen(const Dravelin::RoomDetails& room);
    /// Time to bind and show the lobby panel, once a link: a custom room accepted the login (the player has no seat
    /// yet), or a matchmaker room gave the seat. The member list follows.
    void LobbyEntered(const Dravelin::RoomDetails& room);
    /// A room that the matchmaker offered accepted the login: time to call JoinRoom.
    void MatchRoomAuthenticated();
    /// The player got a seat, got it back, was moved, or stood up (-1).
    void OwnSeatChanged(int seat);
    /// The player was admitted as a viewer.
    void ViewerAdmitted(int viewerId);

    /// NetworkManager::users and gods were replaced. Comes in every phase.
    void MembersListed();
    void MemberAdded(const Dravelin::RoomUser& member);
    void MemberRemoved(const Dravelin::RoomUser& member);
    /// A member's link is gone, the place being kept, or has come back.
    void MemberLinkChanged(int seat, bool isDown);
    /// The client profile of some member has changed.
    void ProfilesChanged();

    /// The room does not do what was asked, but does not say what that was; or the link was lost, and the room may not
    /// have heard it. The player has been told so.
    void RequestRejected();
    /// `id` is a seat or a viewer id. The text is the player's own: show it as plain text.
    void ChatReceived(int id, const QString& text);
    void ModeratorSaid(const QString& text);
    /// Reactions outside a game; during one they are game commands. The id may have no card.
    void Liked(int id);
    void Disliked(int id);
    void HandRaised(int id);
    void EmojiShown(int id, int emojiId);
    void MicrophoneChanged(int id, bool isOpen);
    void MicrophoneRightChanged(int id, bool isAllowed);
    /// A moderator has chosen the gain of the player's own microphone.
    void OwnMicrophoneBoosted(bool isBoosted);

    /// A lock, the night switch, the voice group or a chat block has changed: see RoomState.
    void ControlsChanged();
    void ViewerCountChanged(int watching, int total);
    /// NetworkManager::gameMode, the link's details and the stored last game already hold it.
    void ScenarioChanged(int scenario);
    void BanListReceived(const QStringList& usernames);
    void PeersListed(const QList<Dravelin::RoomUser>& peers);

    /// The player's own link dropped and is being made again, or is back.
    void OwnLinkChanged(bool isDown);
    /// The room link has ended, for whatever reason, and the room's state is empty again. Once a link.
    /// `wasAwaited` when it was a game to watch that had not shown yet: the player may be anywhere.
    void Left(bool wasAwaited);
};

/// For the game board.
class GameEvents : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

signals:
    /// The phase is Game, and RoleIndex, rolesInGame, users, gods and ViewGameMode hold this game's values. Prepare the
    /// board inside this call: the first command may follow at once.
    void GameStarted();
    /// The player comes back to a running game, or begins to watch one: prepare the board as for GameStarted, but
    /// without a role reveal; a snapshot follows. A link that only dropped and came back does not repeat it.
    void GameResumed();
    /// Run it inside this call, or it loses its place among the other messages. The parameters are not checked.
    void GameCommand(Dravelin::MessageGameType type, const QStringList& Params);
    void GameFinished();
    /// The server gave the player another role in the running game; RoleIndex holds it.
    void OwnRoleChanged();
    /// The player came back to the room, and its game is over: no snapshot has come. Leaving the room forgets the game.
    void GameGone();
    /// The link is up, but the room has left questions unanswered for a while; or it has spoken again.
    void RoomSilent(bool isSilent);
};

} // namespace Dravelin
