/*
 * Takes the client through the lobby, a room and a game on the local servers, and records what
 * reaches the room. SitDown opens a room, enters it and takes a seat; StartGame needs that room,
 * and the pushes and TakeSent or TakeCommands then form the dialogue with the client. Use hooks
 * the room, so that its incoming messages land in m_sent. Most steps end in Settle, which waits
 * until both ends have handled each other's frames, so the test finds the client done with what it
 * was sent.
 */
#include "tests/support/net/RoomDriver.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Room.h"
#include "settings/Dal.h"
#include "settings/GameState.h"

namespace Dravelin {
namespace {

// A game without rules: it deals the given roles, ignores commands, and tells a returning member
// the listed ones. The list is held by reference, so changes made during the game count, and it
// has to outlive the game.
class ScriptedGame : public Local::RoomGame {
public:
    ScriptedGame(Local::Room& room, QMap<int, int> roles, const QStringList& commandsOnReturn)
        : m_room(room), m_roles(std::move(roles)), m_commandsOnReturn(commandsOnReturn) {}

    QMap<int, int> DealRoles() override { return m_roles; }
    void Begin() override {}
    void OnCommand(int, MessageGameType, const QStringList&) override {}
    void OnReturned(int id) override {
        for (const QString& command : m_commandsOnReturn)
            m_room.Tell(id, command);
    }

private:
    Local::Room& m_room;
    QMap<int, int> m_roles;
    const QStringList& m_commandsOnReturn;
};

NetworkManager& Network() {
    return *NetworkManager::instance;
}

/// Whether the link has signed in, or is down, and each end has handled all that the other sent.
bool IsQuiet(const Link* link, const Local::FrameServer* server) {
    // Nothing can be on its way over a link that is missing, ended or waiting to reconnect.
    // Calling it quiet keeps Settle from waiting for frames that cannot come.
    if (!link || link->State() == LinkState::Ended || (link->State() == LinkState::Reconnecting && !link->isConnected))
        return true;
    // The counts are compared crosswise. If the server has sent 12 frames and the client has
    // handled 11, one is still on its way. The server can have several peers, so it is enough that
    // one of them matches.
    return link->isAuthenticated && std::ranges::any_of(server->Peers(), [&](const Local::Peer* peer) {
               return peer->IsOpen() && peer->framesSent == link->FrameCounts().handled &&
                      peer->framesReceived == link->FrameCounts().sent;
           });
}

} // namespace

RoomDriver::RoomDriver(TestStage& stage, Local::LocalServers& servers) : m_stage(stage), m_servers(servers) {}

RoomDriver::~RoomDriver() = default;

Local::Room& RoomDriver::Room() const {
    return *m_room;
}

// Leaves the client as after a login, without sending a request: the token comes straight from the
// accounts, and both Dal and CashUserData get it. The access type is set first, because LoginData
// is copied from the profile.
Local::Account& RoomDriver::SignIn(int accessType) {
    Local::Account& account = m_servers.Accounts().Ready();
    account.profile.AccType = accessType;
    const auto data = std::make_shared<LoginData>(account.profile);
    data->LoginOk = true;
    data->Token = m_servers.Accounts().IssueToken(account);
    Dal::SetUserName(data->Username);
    Dal::SetTokenDB(data->Token);
    GameState::instance->CashUserData = data;
    return account;
}

void RoomDriver::OpenLobby() {
    if (!GameState::instance->CashUserData)
        SignIn();
    Network().gameType = GameType::CustomRoom;
    Network().ServerAddress = Local::FrameServer::Address;
    Network().ServerPort = m_servers.Get<Local::GameServers>().LobbyServer().Port();
    Network().start();
    Settle();
}

Local::Room& RoomDriver::OpenRoom(const Table& table) {
    const LoginData& player = m_servers.Accounts().Ready().profile;
    Use(m_servers.Get<Local::GameServers>().OpenRoom(
        {.record = {.name = "کافه نادری",
                    .MaxUser = table.seats,
                    .CreatorUsername = table.isOwn ? player.Username : "host",
                    .SenarioIndex = table.scenario,
                    .CreatorDisplayname = table.isOwn ? player.DisplayName : "میزبان"},
         .password = table.password}));
    // Simulated members sit down before the client comes in, and so take their seats ahead of it.
    for (int count = 0; count < table.simulated; ++count)
        m_room->SeatSimulated();
    return *m_room;
}

void RoomDriver::Use(Local::Room& room) {
    m_room = &room;
    // The room can outlive this driver. The weak pointer expires with m_sent, and is checked
    // before anything is reached through `this`. Messages of all peers are recorded, those of a
    // Guest too. The result is true only for a peer with an account while roomAnswers is off.
    room.intercept = [this, sent = std::weak_ptr(m_sent)](Local::Peer& peer, const QString& message) {
        if (sent.expired())
            return false;
        // These two are left out of the record, and so do not turn up in TakeSent.
        if (message != Message::Create(MessageType::Ping) && message != Message::Create(MessageType::GetAllUsersInRoom))
            m_sent->append(message.mid(Message::CharsVallidator.size()));
        return peer.account && !roomAnswers;
    };
}

void RoomDriver::Enter() {
    if (!GameState::instance->CashUserData)
        SignIn();
    Network().ConnectToRoom(GameType::CustomRoom, m_room->Record().ToDetails());
    Settle();
}

int RoomDriver::SitDown(const Table& table) {
    OpenRoom(table);
    Enter();
    Network().JoinRoom(m_room->Record().id, table.password);
    Settle();
    if (!Network().isJoined())
        throw std::runtime_error("The client did not get a seat.");
    // Forgets the messages of entering and sitting down, so that TakeSent starts with what
    // follows.
    m_sent->clear();
    return Network().MyIdInRoom();
}

void RoomDriver::StartGame(int role, const QList<int>& otherRoles) {
    QMap<int, int> roles;
    qsizetype next = 0;
    // The other roles are dealt in the order of the seats, skipping the client's. With seats 0, 1
    // and 2, the client at 1, role 4 and others {7, 8}, the seats get 7, 4 and 8. When the list
    // runs out, the rest get 0.
    for (const int seat : m_room->PlayerSeats())
        roles[seat] = seat == Network().MyIdInRoom() ? role : otherRoles.value(next++);

    const bool hasStarted = m_room->StartGame(
        [&](Local::Room& room) { return std::make_unique<ScriptedGame>(room, roles, commandsOnReturn); });
    if (!hasStarted)
        throw std::runtime_error("The room has a game already.");
    Settle();
    // Settle keeps the clock still while it waits, so the phases before the game would not pass;
    // RunUntil moves it.
    if (!m_stage.RunUntil([&] { return m_room->CurrentPhase() == Phase::Game; }))
        throw std::runtime_error("The game did not begin.");
    Settle();
}

// All messages go out before the one Settle, so the client may handle them together. To look at
// the client in between, push them one by one.
void RoomDriver::Push(const QStringList& messages) {
    for (const QString& message : messages)
        m_room->Broadcast(Message::CharsVallidator + message);
    Settle();
}

void RoomDriver::PushCommands(const QStringList& commands) {
    for (const QString& command : commands)
        m_room->TellAll(command);
    Settle();
}

QStringList RoomDriver::TakeSent() {
    // Messages still on their way are waited for, and so belong to this call and not to the next.
    Settle();
    return std::exchange(*m_sent, {});
}

// Takes the whole record but returns only the commands, without their wrapper: "gcm^ixr`" becomes
// "ixr`". Other messages are dropped.
QStringList RoomDriver::TakeCommands() {
    const QString wrapper = "gcm^";
    QStringList commands;
    for (const QString& message : TakeSent()) {
        if (message.startsWith(wrapper))
            commands.append(message.sliced(wrapper.size()));
    }
    return commands;
}

// Returns when both ends know: the client's link is down, and the room has no peers left.
void RoomDriver::Cut() {
    m_room->CutAll();
    // A room whose game is over goes with its last link.
    Require([&] { return !Network().IsRoomLinkUp() && (!m_room || m_room->Peers().isEmpty()); },
            "The client did not notice the cut.");
}

void RoomDriver::Reconnect() {
    // Also ends when the client has given up its room connection, which is no error here. Up to
    // ten seconds of the client's clock may pass.
    if (!m_stage.RunUntil([] { return !Network().roomConnection || Network().IsRoomLinkUp(); }, 10))
        throw std::runtime_error("The room link did not come back.");
    Settle();
}

void RoomDriver::Settle() {
    Require(
        [&] {
            // The link and the room are looked up anew at each check, since either can be replaced
            // or vanish during the wait. They belong together by port; a link whose room is gone
            // counts as quiet once it is not connected.
            const RoomConnection* link = Network().roomConnection;
            const QList<Local::Room*>& rooms = m_servers.Get<Local::GameServers>().Rooms();
            const auto room = std::ranges::find(rooms, link ? link->roomDetail.Port : 0, &Local::Room::Port);
            const bool isRoomQuiet = room != rooms.end() ? IsQuiet(link, *room) : !link || !link->isConnected;
            return isRoomQuiet &&
                   IsQuiet(Network().serverConnection, &m_servers.Get<Local::GameServers>().LobbyServer());
        },
        "The links did not come to rest.");
    // The wait itself takes no time on the client's clock, but this frame does, so each Settle
    // moves it by 0.02 seconds.
    m_stage.Frames();
}

// Throws, where an EXPECT would let the test go on with a client in an unknown state.
void RoomDriver::Require(const std::function<bool()>& condition, const char* what) {
    if (!m_stage.WaitFor(condition))
        throw std::runtime_error(what);
}

} // namespace Dravelin
