#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "protocol/AccessType.h"
#include "protocol/messages/MessageGame.h"

namespace Dravelin::Local {

bool Room::StartGame() {
    const auto scenario = m_servers.scenarios.find(m_plan.record.SenarioIndex);
    return scenario != m_servers.scenarios.end() && StartGame(scenario->second.makeGame);
}

bool Room::StartGame(const RoomGameFactory& makeGame) {
    // What a game leaves is found by the room's identity.
    if (m_game || m_finishedGame)
        return false;
    while (m_plan.IsCompetition() && FreeSeatCount() > 0)
        SeatSimulated();
    m_game = makeGame(*this);
    if (!m_game)
        return false;
    Broadcast(Message::Create(MessageType::gameStartLoading));
    m_loading.Start(LoadingSeconds, [this] { BeginGame(); });
    return true;
}

void Room::BeginGame() {
    m_plan.record.phase = Phase::Game;
    m_roles = m_game->DealRoles();
    for (Member& member : m_members)
        member.missedStart = member.IsAway();
    ResetSpeech();
    for (Peer* peer : Peers()) {
        if (peer->account)
            AnnounceStart(*peer);
    }
    m_servers.RoomsChanged();
    emit phaseChanged();
    m_game->Begin();
}

void Room::AnnounceStart(Peer& peer) {
    if (const int id = IdOf(peer); m_roles.contains(id))
        peer.Send(Message::Create(MessageType::UserRoleID, m_roles[id]));
    // In the order of the seats the list would tell everybody's role.
    QList<int> inPlay = m_roles.values();
    std::ranges::sort(inPlay);
    peer.Send(Message::Create(MessageType::gameStarted, ToWireJson(inPlay)));
}

void Room::FinishGame() {
    m_plan.record.phase = Phase::Resault;
    ResetSpeech();
    if (m_servers.isStrict)
        ReopenLobby();
    Broadcast(Message::Create(MessageType::gameFinished));
    m_servers.RoomsChanged();
    emit phaseChanged();
    CloseIfDeserted();
}

void Room::ReopenLobby() {
    m_plan.record.phase = Phase::lobby;
    m_finishedGame = std::move(m_game);
    m_roles.clear();
    for (Member& member : m_members) {
        member.missedStart = false;
        if (member.IsAway())
            KeepSeat(member);
    }
}

void Room::Tell(int id, const QString& command) {
    SendTo(id, Message::Create(MessageType::GameCommand, command));
    emit told(id, command);
}

void Room::TellAll(const QString& command) {
    Broadcast(Message::Create(MessageType::GameCommand, command));
    emit told(Everybody, command);
}

void Room::Judge(int seat, bool likes) {
    emit done({likes ? GameDeed::Kind::Like : GameDeed::Kind::DisLike, seat});
    TellAll(likes ? MessageGame::CreateMessageLike(seat) : MessageGame::CreateMessageDisLike(seat));
}

void Room::ReceiveCommand(Peer& peer, QStringView command) {
    QStringList Params;
    const MessageGameType type = MessageGame::TranslateMessage(command, Params);
    const int seat = IdOf(peer);
    if (type == MessageGameType::InteractionReply) {
        RoomGame* game = CurrentPhase() == Phase::lobby ? m_finishedGame.get() : m_game.get();
        if (game && seat != Seats::None)
            game->OnCommand(seat, type, Params);
        return;
    }
    if (CurrentPhase() != Phase::Game)
        return;
    if (!MemberOf(peer)) {
        if (Seats::IsViewer(seat) && AccessType::IsStaff(peer.account->profile.AccType))
            m_game->OnCommand(seat, type, Params);
        return;
    }
    switch (type) {
        using enum MessageGameType;
    case Unknown: return;
    case Like:
    case DisLike: return Judge(seat, type == Like);
    case Emoji: return TellAll(MessageGame::CreateMessageEmoji(seat, Params.value(1).toInt()));
    case SetDyePlayer:
    case SetLivePlayer: {
        // Senior staff may do this while they play, too.
        const bool isSenior = peer.account->profile.AccType >= AccessType::SeniorObserver;
        return m_game->OnCommand(isSenior ? Seats::FirstModerator : seat, type, Params);
    }
    default: return m_game->OnCommand(seat, type, Params);
    }
}

} // namespace Dravelin::Local
