#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "settings/Dal.h"

#include <QScopeGuard>

namespace Dravelin {

bool RoomConnection::HandleGame(const RoomMessage& message) {
    switch (message.type) {
        using enum MessageType;
    case GameCommand: return ReceiveGameCommand(message.fields[0]);
    case gameStarted: return ReceiveGameStart(message.Text(0));
    case UserRoleID: TakeRole(message.Integer(0)); return true;
    case gameStartLoading: m_network.BeginWait(Deadline::Answer::InItsOwnTime); return true;
    case gameFinished:
        m_isGameOver = true;
        ForgetGame();
        emit m_network.gameEvents->gameFinished();
        return true;
    default: return false;
    }
}

bool RoomConnection::ReceiveGameStart(const QString& rolesJson) {
    const auto roles = ParseRecord<QList<int>>(rolesJson);
    if (!roles)
        return false;
    m_network.EndWait();
    m_network.phase = roomDetail.phase = Phase::Game;
    m_network.rolesInGame = *roles;
    m_network.ViewGameMode = !isJoinned;
    m_entered = true;
    m_resumesWithMembers = false;
    TakeSnapshot(false);
    if (isJoinned)
        RememberGame();
    emit m_network.gameEvents->gameStarted();
    return true;
}

/// Before the start the role waits for it; the start then stores it with the room.
void RoomConnection::TakeRole(int role) {
    m_network.RoleIndex = role;
    if (m_network.phase != Phase::Game || !isJoinned)
        return;
    Dal::SetLastGameRoleIndex(role);
    emit m_network.gameEvents->ownRoleChanged();
}

void RoomConnection::ResumeGameIfDue() {
    if (!IsCurrent() || !std::exchange(m_resumesWithMembers, false))
        return;
    m_entered = true;
    m_network.EndWait();
    emit m_network.gameEvents->gameResumed();
}

void RoomConnection::AwaitGame() {
    m_resumesWithMembers = backToGameActivated && !m_entered;
    if (!m_resumesWithMembers)
        m_network.EndWait();
    if (m_network.phase != Phase::Game)
        return;
    m_snapshotLimit.Start(SnapshotSeconds, [this] {
        if (m_network.phase != Phase::Game)
            return;
        m_isGameOver = true;
        emit m_network.gameEvents->gameGone();
    });
}

void RoomConnection::TakeSnapshot(bool isGameOver) {
    m_snapshotLimit.Stop();
    m_isGameOver = isGameOver;
}

void RoomConnection::AwaitStart() {
    m_startLimit.Start(StartSeconds, [this] {
        if (!IsCurrent() || m_network.phase != Phase::lobby)
            return;
        // On the first connection nothing can have been lost.
        if (!isJoinned || InteractionConnectionEpoch == 1)
            return emit m_network.told(Notices::MissedStart, 5);
        // The start may still come with the link, and a room that is listed as open has no game yet.
        const bool isOpen = m_network.LobbyState() == LinkState::Accepted && IsListed(Phase::lobby);
        if (isAuthenticated && !isOpen)
            return EnterMissedGame();
        m_network.RefreshRooms();
        AwaitStart();
    });
}

/// A room that has told of the start on a line which carried nothing any more does not know that it was missed. But it
/// takes the player back into the running game, as after a new start of the client.
void RoomConnection::EnterMissedGame() {
    RememberGame();
    // A goodbye could cost the seat.
    EndSilently();
    m_network.BackToLastGame();
}

bool RoomConnection::ReceiveGameCommand(QStringView command) {
    // Taken out for the time of the call, since a handler may feed this link another command.
    QStringList Params = std::exchange(m_spareParams, {});
    const auto giveBack = qScopeGuard([&] { m_spareParams = std::move(Params); });
    const MessageGameType type = MessageGame::TranslateMessage(command, Params);
    if (type == MessageGameType::Unknown)
        return false;

    if (type == MessageGameType::CurentStateGamePlayer)
        TakeSnapshot(false);
    ScenarioNeighbour& scenarios = *m_network.neighbours.scenarios;
    if (type == MessageGameType::InteractionState || type == MessageGameType::InteractionReceipt) {
        if (Params.size() != 1)
            return false;
        // Less than the limit waits unread behind a message (see TcpChannel), so only one alone can be above it.
        if (Params[0].size() * qsizetype(sizeof(QChar)) > MostInteractionBytes)
            Disconnect();
        else
            scenarios.ReceiveGame(*this, type, Params[0]);
    } else if (InteractionProtocol && m_network.gameMode >= GameMode::FirstNewer) {
        scenarios.ReceiveLegacyAuxiliary(*this, type, Params);
    } else if (m_network.phase != Phase::lobby) {
        emit m_network.gameEvents->gameCommand(type, Params);
    } else if (type == MessageGameType::CurentStateGamePlayer) {
        AwaitStart();
    }
    return true;
}

void RoomConnection::RememberRoom() {
    m_isRemembered = true;
    Dal::SetLastGameInfo(LastGameinfo{m_password, roomDetail, m_username});
}

void RoomConnection::RememberGame() {
    RememberRoom();
    Dal::SetLastGameRolesInGame(m_network.rolesInGame);
    Dal::SetLastGameRoleIndex(m_network.RoleIndex);
    Dal::SetBackToGameActivated(true);
}

void RoomConnection::ForgetGame() {
    // A room that was only watched, or gave no seat, says nothing about the stored game.
    if (m_isRemembered)
        Dal::SetBackToGameActivated(false);
}

} // namespace Dravelin
