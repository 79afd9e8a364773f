/*
 * Ties the lobby, the matchmaker and the rooms together. Rooms come in through OpenRoom and go out
 * through RemoveRoom, and both send the lobby's clients a fresh list. Once the simulation is
 * started, an upkeep timer keeps opening the standing rooms that are no longer listed.
 */
#include "localserver/rooms/GameServers.h"

#include "localserver/rooms/Crowd.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Matchmaker.h"
#include "localserver/rooms/Room.h"
#include "localserver/service/Services.h"
#include "protocol/rooms/MatchmakerSettings.h"

namespace Dravelin::Local {
namespace {

constexpr double UpkeepSeconds = 10;

// The name is also the key by which the upkeep recognises a room. `seated` counts the host, so 7
// means the host and six more.
struct StandingRoom {
    const char* name;
    int scenario;
    int seated;
    int score;
    bool isPrivate = false;
    bool isPlaying = false;
    bool hasOlderVoice = false;
};

constexpr StandingRoom StandingRooms[] = {
    {"کافه نادری", GameMode::Takavar, 7, 920},
    {"شب یلدا", GameMode::Bazpors, 5, 610},
    {"میز آخر", GameMode::PedarKhanande, 8, 480},
    {"تازه‌کارها", GameMode::Fact, 3, 90},
    {"محفل خصوصی (رمز 1234)", GameMode::Mozakere, 4, 250, true},
    {"جام شبانه", GameMode::Takavar, 10, 1500, false, true},
    {"صدای قدیمی", GameMode::Takavar, 6, 130, false, false, true},
    {"سناریوی تازه", GameMode::FirstNewer + 1, 7, 540},
};

} // namespace

GameServers::GameServers(Services& services)
    : m_services(services),
      m_lobby(services.OnKeptPort("lobby", [this](quint16 port) { return std::make_unique<Lobby>(*this, port); })),
      m_matchmaker(services.OnKeptPort("matchmaker",
                                       [this](quint16 port) { return std::make_unique<Matchmaker>(*this, port); })) {
    // Needs the running matchmaker, since its port is known only once it listens.
    services.clientSettings["matchmaker"] = ToJson(MatchmakerSettings{FrameServer::Address, m_matchmaker->Port()});
}

// Defined here because the header only declares Lobby and Matchmaker, and their unique_ptrs need
// the full types to delete them.
GameServers::~GameServers() = default;

AccountStore& GameServers::Accounts() const {
    return m_services.Accounts();
}

const BaseInfo& GameServers::Prices() const {
    return m_services.baseInfo;
}

// Null stands for wrong credentials as well as for a ban. A caller that must tell them apart asks
// Authenticate again.
Account* GameServers::Admit(const QString& username, const QString& token) {
    Account* account = Accounts().Authenticate(username, token);
    return account && !account->IsBanned() ? account : nullptr;
}

Room* GameServers::FindRoom(const QUuid& identity) const {
    const auto found =
        std::ranges::find(m_rooms, identity, [](const Room* room) { return room->Plan().record.roomIdentity; });
    return found != m_rooms.end() ? *found : nullptr;
}

Room& GameServers::OpenRoom(const RoomPlan& plan) {
    auto* room = new Room(*this, m_nextRoomId++, plan);
    room->setParent(m_roomOwner.get());
    // The room is in the list before roomOpened goes out, so that handlers can already find it.
    m_rooms.append(room);
    emit roomOpened(*room);
    RoomsChanged();
    return *room;
}

void GameServers::RemoveRoom(Room& room) {
    // A repeated call ends here, so the room is announced as closed and handed to deleteLater only
    // once.
    if (!m_rooms.removeOne(&room))
        return;
    // Has to come before Stop, while the members can still be told.
    room.Broadcast(Message::Create(MessageType::roomRemoved, GuidText(room.Record().roomIdentity)));
    room.Stop();
    emit roomClosed(room);
    room.deleteLater();
    RoomsChanged();
}

void GameServers::RoomsChanged() {
    m_lobby->BroadcastRooms();
}

void GameServers::StartSimulation() {
    KeepRoomsOpen();
}

void GameServers::KeepRoomsOpen() {
    m_upkeep.Start(UpkeepSeconds, [this] { KeepRoomsOpen(); });
    for (const StandingRoom& standing : StandingRooms) {
        // Only a listed room counts. When one drops out of the list, the next upkeep opens another
        // of that name beside it.
        if (std::ranges::any_of(m_rooms, [&](const Room* room) {
                return room->IsListed() && room->Plan().record.name == standing.name;
            }))
            continue;
        // Must be made before OpenRoom, which moves the counter on. The host of room 5 is thus
        // simulated member 5.
        const RoomUser host = SimulatedMember(m_nextRoomId);
        // The numbers derive from the table: a score of 920 gives 46 games and the blue sign, 610
        // gives 30 games and no sign. The background is the row's index.
        Room& room = OpenRoom({.record = {.name = standing.name,
                                          .CreatorUsername = host.Username,
                                          .SenarioIndex = standing.scenario,
                                          .CreatorDisplayname = host.DisplayName,
                                          .RoomLocationIndex = int(&standing - StandingRooms),
                                          .score = standing.score,
                                          .totalGame = standing.score / 20,
                                          .BlueSign = standing.score > 900},
                               .password = standing.isPrivate ? SimulatedPassword : "",
                               .hasOlderVoice = standing.hasOlderVoice});
        room.SeatSimulated(host);
        for (int seated = 1; seated < standing.seated; ++seated)
            room.SeatSimulated();
        room.InviteCrowd();
        if (standing.isPlaying)
            room.StartGame();
    }
}

} // namespace Dravelin::Local
