#include "net/NetworkManager.h"

#include "net/Notices.h"
#include "net/RoomPlayer.h"

namespace Dravelin {

QML_COMPONENT(NetworkManager)

void NetworkManager::OnFrame() {
    QueueMainThread.RunWaiting();
    if (!isJoined()) {
        m_lastPing = Time::Real();
    } else if (Time::Real() - m_lastPing >= PingSeconds) {
        m_lastPing = Time::Real();
        roomConnection->KeepAlive();
    }
}

void NetworkManager::OnDestroyed() {
    m_answerDeadline.Stop();
    if (roomConnection)
        roomConnection->EndForNow();
    delete roomConnection;
    delete serverConnection;
}

void NetworkManager::BeginWait(Deadline::Answer answer) {
    emit waitChanged(true);
    m_loaderLimit.Stop();
    const auto giveUp = [this] {
        emit waitChanged(false);
        if (roomConnection && !roomConnection->HasEntered())
            roomConnection->TerminateRoom({}, Notices::Unreachable);
        else
            emit told(Notices::NoAnswer);
        if (serverConnection)
            serverConnection->GiveUpOrder();
    };
    m_answerDeadline.Start(giveUp, answer);
}

void NetworkManager::EndWait() {
    if (!m_answerDeadline.IsRunning())
        return;
    m_answerDeadline.Stop();
    m_loaderLimit.Stop();
    emit waitChanged(false);
    if (serverConnection)
        serverConnection->GiveUpOrder();
}

QSet<QUuid> NetworkManager::OwnRooms() const {
    QSet<QUuid> own;
    for (const RoomDefenation& room : rooms)
        if (RoomPlayer::Is(room.CreatorUsername))
            own.insert(room.roomIdentity);
    return own;
}

void NetworkManager::start() {
    // A game that the player asked to watch may not have answered yet.
    EndRoomLink();
    resetFilterRoom();
    isRuning = true;
    if (gameType != GameType::CustomRoom)
        return;
    EndLobbyLink();
    serverConnection = new ServerConnection(*this, ServerAddress, ServerPort, RoomPlayer::Username());
    serverConnection->Start();
    emit lobbyEvents->stateChanged();
}

void NetworkManager::end() {
    EndRoomLink();
    isRuning = false;
    EndLobbyLink();
    EndWait();
    resetFilterRoom();
}

void NetworkManager::resetFilterRoom() {
    filterRoomByNameRoom.clear();
    filterRoomBySenarioIndexs = {0, 1, 2, 3, 4, 5, 6, 7, 8};
}

void NetworkManager::ConnectToRoom(GameType type, RoomDetails room) {
    room.gameType = type;
    OpenRoomLink(std::move(room), RoomConnection::Purpose::Lobby, {});
}

void NetworkManager::WatchGame(const RoomDetails& room) {
    OpenRoomLink(room, RoomConnection::Purpose::Watch, {});
    // It may be slow to answer; until it does, the player is free to do something else.
    m_loaderLimit.Start(7, [this] { emit waitChanged(false); });
}

void NetworkManager::OpenRoomLink(RoomDetails room, RoomConnection::Purpose purpose, const QString& password) {
    EndRoomLink();
    if (purpose != RoomConnection::Purpose::Lobby)
        room.phase = Phase::Game;
    room.roomChairIndex = std::max(room.roomChairIndex, 0);

    isRuning = true;
    gameType = room.gameType;
    phase = room.phase;
    gameMode = room.SenarioIndex;
    RaviIndex = room.RaviIndex;
    PasswordRoom = password;
    roomConnection = new RoomConnection(*this, room, RoomPlayer::Username(), purpose);
    roomConnection->Start();
    BeginWait();
    emit roomEvents->roomChosen(room);
}

void NetworkManager::JoinRoom(int roomId, const QString& password) {
    if (!CanAskToEnter(password))
        return;
    if (!roomConnection->SendJoin(roomId, password)) {
        const QString notice =
            "اطلاعات شخصی‌سازی هنوز آماده نیست؛ دوباره تلاش کنید.";
        // A quick match shows no room before the player has a seat, so there is no page to stay on.
        return roomConnection->HasEntered() ? emit told(notice) : roomConnection->TerminateRoom({}, notice);
    }
    BeginWait();
}

void NetworkManager::JoinAsViewer(int roomId, const QString& password) {
    if (!CanAskToEnter(password))
        return;
    roomConnection->SendWatch(roomId, password);
    BeginWait();
}

bool NetworkManager::CanAskToEnter(const QString& password) {
    if (!IsRoomLinkUp())
        emit told(Notices::NotConnected, 2);
    else if (!Message::CanCarry(password))
        emit told(Notices::InvalidInput, 4);
    else
        return !isJoined();
    return false;
}

void NetworkManager::LeftRoomAndEndServer() {
    QueueMainThread.Clear();
    end();
}

void NetworkManager::EndRoomLink() {
    const QPointer<RoomConnection> link = std::exchange(roomConnection, nullptr);
    if (!link)
        return;
    const bool wasAwaited = link->IsAwaited();
    link->End();
    // One of its own handlers may be running.
    link->deleteLater();
    EndWait();
    static_cast<RoomState&>(*this) = {};
    phase = Phase::lobby;
    PasswordRoom.clear();
    emit roomEvents->left(wasAwaited);
}

void NetworkManager::EndLobbyLink() {
    const QPointer<ServerConnection> link = std::exchange(serverConnection, nullptr);
    if (!link)
        return;
    link->End();
    link->deleteLater();
    rooms.clear();
    emit lobbyEvents->roomsChanged();
    emit lobbyEvents->stateChanged();
}

} // namespace Dravelin
