#include "net/RoomConnection.h"

#include "net/NetworkManager.h"
#include "net/Notices.h"

namespace Dravelin {

RoomConnection::RoomConnection(NetworkManager& network, const RoomDetails& room, const QString& username,
                               Purpose purpose)
    : GameServerLink("Room", network, room.IP, room.Port, username), roomDetail(room),
      backToGameActivated(purpose != Purpose::Lobby), m_isRemembered(purpose == Purpose::BackToGame) {
    if (backToGameActivated) {
        m_place = purpose == Purpose::Watch ? Place::Viewer : Place::Seat;
        m_password = network.PasswordRoom;
    }
}

void RoomConnection::Start() {
    if (!terminalRoom.IsTerminal())
        Open();
}

void RoomConnection::End() {
    SendAsyncFrame(Message::Create(MessageType::userDisconectFromServer, m_username));
    if (m_isGameOver)
        ForgetGame();
    EndSilently();
}

void RoomConnection::EndForNow() {
    if (m_network.phase == Phase::Game && !m_isGameOver)
        EndSilently();
    else
        End();
}

void RoomConnection::EndSilently() {
    Close();
    m_snapshotLimit.Stop();
    isJoinned = false;
    RetireConnection();
    m_network.neighbours.scenarios->LeaveRoom(*this);
}

void RoomConnection::TerminateRoom(const std::optional<QUuid>& expectedRoom, const QString& notice) {
    if (!terminalRoom.TryMark(expectedRoom, roomDetail.roomIdentity))
        return;
    Close();
    if (!IsCurrent())
        return;
    // A newer game whose end still plays goes on to its results.
    m_network.neighbours.scenarios->RoomDisconnected(*this);
    // The results need no server any more, and the player may still be reading them.
    if (m_network.phase == Phase::Resault)
        return RetireConnection();
    emit m_network.told(notice);
    if (IsAwaited())
        return m_network.LeftRoomAndEndServer();
    m_network.LeftRoom();
    // The game was not reached, but may go on.
    if (m_isRemembered && !m_entered)
        m_network.OfferUnreachedGame();
}

void RoomConnection::SendAsyncFrame(const QString& message) {
    if (!m_network.neighbours.management->BlocksLobbyHandUp(message))
        GameServerLink::SendAsyncFrame(message);
}

void RoomConnection::SendAsyncFrameGameMessage(const QString& command) {
    if (!m_network.neighbours.management->BlocksGameCommand(command))
        SendAsyncFrame(Message::Create(MessageType::GameCommand, command));
}

void RoomConnection::KeepAlive() {
    if (!isAuthenticated)
        return;
    SendAsyncFrame(Message::Create(MessageType::Ping));
    const qint64 frames = FrameCounts().handled;
    if (frames != std::exchange(m_framesAtPing, frames))
        return EndSilence();
    // A room may have nothing to say for minutes, but this it answers.
    if (++m_quietPings <= MostUnanswered)
        SendAsyncFrame(Message::Create(MessageType::GetAllUsersInRoom));
    else if (m_quietPings == MostUnanswered + 1 && m_network.phase != Phase::Resault)
        emit m_network.gameEvents->roomSilent(true);
}

void RoomConnection::EndSilence() {
    if (std::exchange(m_quietPings, 0) > MostUnanswered)
        emit m_network.gameEvents->roomSilent(false);
}

void RoomConnection::SendMicOpen() {
    SendAsyncFrame(Message::CreateMessageMicOpen(MyIDInRoom));
}

void RoomConnection::SendMicClose() {
    SendAsyncFrame(m_network.neighbours.voice->OwnsRoomAudio(*this)
                       ? Message::Create(MessageType::MicClose, MyIDInRoom, "state")
                       : Message::CreateMessageMicClose(MyIDInRoom));
}

void RoomConnection::EnqueueClientAction(Action action) {
    m_network.AddToMainThread(
        [self = QPointer(this), epoch = InteractionConnectionEpoch.load(), action = std::move(action)] {
            if (self && self->IsCurrent() && self->InteractionConnectionEpoch == epoch)
                action();
        });
}

void RoomConnection::OnConnected() {
    GameServerLink::OnConnected();
    const Neighbours& neighbours = m_network.neighbours;
    neighbours.voice->RetireRoom(*this);
    ++InteractionConnectionEpoch;
    neighbours.voice->RoomConnected(*this);
    neighbours.scenarios->BeginRoomConnection(*this);
    neighbours.management->BeginRoom(*this);
}

void RoomConnection::OnAccepted(int accessType) {
    AccTypeLocal = accessType;
    m_network.neighbours.voice->RoomAuthenticated(*this);
    if (std::exchange(m_wasDropped, false)) {
        emit m_network.told("ارتباط دوباره برقرار شد.", 2);
        emit m_network.roomEvents->ownLinkChanged(false);
    }

    if (m_place != Place::None) {
        Request(m_place, roomDetail.id, m_password);
    } else if (m_network.gameType == GameType::MatchMaker) {
        emit m_network.roomEvents->matchRoomAuthenticated();
    } else {
        m_network.EndWait();
        if (!std::exchange(m_entered, true))
            emit m_network.roomEvents->lobbyEntered(roomDetail);
    }
}

void RoomConnection::OnRefused(const QString& notice) {
    TerminateRoom({}, notice);
}

void RoomConnection::OnRequestRejected(const QString& notice) {
    m_network.neighbours.scenarios->NotifyRoomSettingsRejected(*this);
    // Until the room shows, a place is all that was asked for, and there is no page to stay on without it.
    if (!m_entered && isAuthenticated)
        return TerminateRoom({}, notice);
    if (m_entered)
        m_network.EndWait();
    emit m_network.told(notice);
    emit m_network.roomEvents->requestRejected();
}

void RoomConnection::OnDropped(bool wasAccepted) {
    m_snapshotLimit.Stop();
    m_network.neighbours.scenarios->RoomDisconnected(*this);
    RetireConnection();
    if (!wasAccepted)
        return EndIfRoomIsGone();
    m_wasListed = IsListed();
    if (!m_entered)
        return;
    m_wasDropped = true;
    // From now on the lost link is what the player is told of.
    m_quietPings = 0;
    m_network.EndWait();
    emit m_network.roomEvents->requestRejected();
    emit m_network.roomEvents->ownLinkChanged(true);
}

void RoomConnection::RetireConnection() {
    const Neighbours& neighbours = m_network.neighbours;
    neighbours.voice->StopRoomAudio(*this);
    neighbours.voice->RetireRoom(*this);
    ++InteractionConnectionEpoch;
    neighbours.management->LeaveRoom(*this);
}

bool RoomConnection::IsListed(std::optional<Phase> phase) const {
    const QUuid& identity = roomDetail.roomIdentity;
    return !identity.isNull() && std::ranges::any_of(m_network.rooms, [&](const RoomDefenation& room) {
        return room.roomIdentity == identity && (!phase || room.phase == phase);
    });
}

/// After a restart of the servers nobody answers at the room's old address. Only a lobby that listed the room can tell.
void RoomConnection::EndIfRoomIsGone() {
    if (!m_wasListed || m_network.LobbyState() != LinkState::Accepted || IsListed())
        m_vainReturns = 0;
    else if (++m_vainReturns == MostVainReturns) {
        ForgetGame();
        TerminateRoom({}, Notices::RoomRemoved);
    }
}

bool RoomConnection::UsesZiveProtocol() const {
    return m_network.neighbours.scenarios->UseZiveRoomProtocol(*this);
}

bool RoomConnection::IsCurrent() const {
    return m_network.roomConnection == this;
}

bool RoomConnection::Handle(const RoomMessage& message) {
    EndSilence();
    return HandleGame(message) || HandleTalk(message) || HandleSeating(message) || HandleMembers(message) ||
           HandleControls(message) || HandleFeatures(message);
}

} // namespace Dravelin
