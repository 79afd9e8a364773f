#pragma once

#include "localserver/LocalServers.h"
#include "net/NetworkManager.h"
#include "tests/support/TestStage.h"

namespace Dravelin {

namespace Local {
class Room;
struct RoomPlan;
} // namespace Local

/// Takes the client of a test into a local room over real TCP, speaks for the server, and hears what the client says.
/// The scene must hold a GameState and a NetworkManager. Every step returns when its messages were handled on both
/// sides, and throws when they never are. Each ends with one frame; StartGame and Reconnect let more time pass.
class RoomDriver {
public:
    struct Table {
        /// They take the first seats, so the player sits on the seat of this number.
        int simulated = 3;
        int scenario = GameMode::Takavar;
        int seats = 16;
        bool isOwn = false;
        QString password;
    };

    RoomDriver(TestStage& stage, Local::LocalServers& servers);
    ~RoomDriver();

    /// Makes the servers' ready account the signed-in one, without the backend. The steps below do it when nobody is.
    Local::Account& SignIn(int accessType = 0);
    /// Opens the lobby link and waits for the room list.
    void OpenLobby();

    /// Makes a room, which the steps below then work on.
    Local::Room& OpenRoom(const Table& table);
    /// Works on a room that was made elsewhere, by the client for one.
    void Use(Local::Room& room);
    Local::Room& Room() const;

    /// Connects to the room, without taking a seat.
    void Enter();
    /// Opens a room, enters it and joins. Returns the player's seat.
    int SitDown(const Table& table);
    int SitDown() { return SitDown(Table()); }
    /// Starts a game that does nothing by itself, with the player in `role`. The others get `otherRoles` in the order
    /// of their seats, and role 0 beyond those.
    void StartGame(int role = 0, const QList<int>& otherRoles = {});
    /// The commands that this game tells whoever comes back or comes to watch.
    QStringList commandsOnReturn;

    /// Sends a message, given without its header, to everybody in the room: Push("lik^3").
    void Push(const QString& message) { Push(QStringList{message}); }
    void Push(const QStringList& messages);
    /// The same for in-game commands: PushCommand("sel`3").
    void PushCommand(const QString& command) { PushCommands({command}); }
    void PushCommands(const QStringList& commands);

    /// What the client has sent to the room since the last call, without header, pings and other signs of life.
    QStringList TakeSent();
    /// Of that, only the in-game commands, unwrapped.
    QStringList TakeCommands();
    /// While false the room only listens: a signed-in client's messages are recorded and have no effect.
    bool roomAnswers = true;

    /// Cuts the room link and waits until the client has noticed.
    void Cut();
    /// Lets time pass until the link is back and has its place again.
    void Reconnect();
    /// Waits until nothing is on its way on the lobby and room links.
    void Settle();

private:
    void Require(const std::function<bool()>& condition, const char* what);

    TestStage& m_stage;
    Local::LocalServers& m_servers;
    QPointer<Local::Room> m_room;
    /// The room, which may outlive this, watches it.
    std::shared_ptr<QStringList> m_sent = std::make_shared<QStringList>();
};

} // namespace Dravelin
