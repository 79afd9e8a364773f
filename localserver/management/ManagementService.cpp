#include "localserver/management/ManagementService.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/service/Services.h"
#include "protocol/interaction/InteractionCodec.h"

namespace Dravelin::Local {

namespace {

constexpr qsizetype RoomsOnPage = 32;

} // namespace

ManagementService::ManagementService(Services& services) : m_servers(services.Get<GameServers>()) {
    connect(&m_servers, &GameServers::roomOpened, this, [this](Room& room) {
        if (!room.Plan().hasOlderVoice)
            m_desks[&room] = new RoomDesk(room);
        connect(&room, &QObject::destroyed, this, [this, gone = &room] {
            m_desks.remove(gone);
            TellDirectory();
        });
        // The room is not in the list yet.
        m_change.Start(0, [this] { TellDirectory(); });
    });
    m_servers.LobbyServer().AnswerHello(
        MessageType::RoomManagementCapabilities, [this](Peer& peer, const RoomMessage&) {
            m_sequences[&peer] = 0;
            connect(&peer, &QObject::destroyed, this, [this, gone = &peer] { m_sequences.remove(gone); });
            return true;
        });
    connect(&m_servers.LobbyServer(), &MessageServer::signedIn, this, [this](Peer& peer) { TellDirectory(peer); });
}

void ManagementService::TellDirectory() {
    m_directory = QUuid::createUuid();
    for (Peer* peer : m_servers.LobbyServer().Peers()) {
        if (peer->account)
            TellDirectory(*peer);
    }
}

void ManagementService::TellDirectory(Peer& peer) {
    if (!m_sequences.contains(&peer))
        return;
    const QList<Room*>& rooms = m_servers.Rooms();
    const int pages = std::max(1, int((rooms.size() + RoomsOnPage - 1) / RoomsOnPage));
    for (int page = 0; page < pages; ++page) {
        RoomManagement::RoomManagementState state{.Sequence = ++m_sequences[&peer],
                                                  .Kind = RoomManagement::StateKind::Directory,
                                                  .AccessType = peer.account->profile.AccType,
                                                  .Username = peer.account->profile.Username,
                                                  .DirectoryId = m_directory,
                                                  .PageIndex = page,
                                                  .PageCount = pages};
        for (const Room* room : rooms.mid(page * RoomsOnPage, RoomsOnPage))
            state.Rooms.append({.CompetitionKind = room->Plan().competitionKind,
                                .RoomId = room->Plan().record.roomIdentity,
                                .RoomNameId = room->Plan().record.id});
        peer.Send(Message::Create(MessageType::RoomManagementState, NewScenariosClient::InteractionCodec::Encode(
                                                                        state, RoomManagement::MaximumStateBytes)));
    }
}

} // namespace Dravelin::Local
