#include "localserver/rooms/GameServers.h"

#include "localserver/rooms/Crowd.h"

namespace Dravelin::Local {
namespace {

constexpr double UpkeepSeconds = 10;

struct StandingRoom {
    const char* name;
    int scenario;
    int seated;
    int score;
    bool isPrivate = false;
    bool isPlaying = false;
};

constexpr StandingRoom StandingRooms[] = {
    {"کافه نادری", GameMode::Takavar, 7, 920},
    {"شب یلدا", GameMode::Bazpors, 5, 610},
    {"میز آخر", GameMode::PedarKhanande, 8, 480},
    {"تازه‌کارها", GameMode::Fact, 3, 90},
    {"محفل خصوصی (رمز 1234)", GameMode::Mozakere, 4, 250, true},
    {"جام شبانه", GameMode::Takavar, 10, 1500, false, true},
};

} // namespace

GameServers::GameServers(AccountStore& accounts, quint16 lobbyPort, quint16 matchmakerPort)
    : m_accounts(accounts), m_lobby(*this, lobbyPort), m_matchmaker(*this, matchmakerPort) {}

GameServers::~GameServers() = default;

Account* GameServers::Admit(const QString& username, const QString& token) {
    Account* account = m_accounts.Authenticate(username, token);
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
    m_rooms.append(room);
    RoomsChanged();
    return *room;
}

void GameServers::RemoveRoom(Room& room) {
    if (!m_rooms.removeOne(&room))
        return;
    room.Broadcast(Message::Create(MessageType::roomRemoved, GuidText(room.Record().roomIdentity)));
    room.Stop();
    room.deleteLater();
    RoomsChanged();
}

void GameServers::StartSimulation() {
    KeepRoomsOpen();
}

void GameServers::KeepRoomsOpen() {
    m_upkeep.Start(UpkeepSeconds, [this] { KeepRoomsOpen(); });
    for (const StandingRoom& standing : StandingRooms) {
        if (std::ranges::any_of(m_rooms, [&](const Room* room) {
                return room->IsListed() && room->Plan().record.name == standing.name;
            }))
            continue;
        const RoomUser host = SimulatedMember(m_nextRoomId);
        Room& room = OpenRoom({.record = {.name = standing.name,
                                          .CreatorUsername = host.Username,
                                          .SenarioIndex = standing.scenario,
                                          .CreatorDisplayname = host.DisplayName,
                                          .RoomLocationIndex = int(&standing - StandingRooms),
                                          .score = standing.score,
                                          .totalGame = standing.score / 20,
                                          .BlueSign = standing.score > 900},
                               .password = standing.isPrivate ? SimulatedPassword : ""});
        room.SeatSimulated(host);
        for (int seated = 1; seated < standing.seated; ++seated)
            room.SeatSimulated();
        room.InviteCrowd();
        if (standing.isPlaying)
            room.StartGame();
    }
}

} // namespace Dravelin::Local
