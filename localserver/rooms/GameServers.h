#pragma once

#include "localserver/accounts/AccountStore.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/rooms/Matchmaker.h"
#include "localserver/rooms/Room.h"
#include "protocol/records/BaseInfo.h"
#include "protocol/rooms/MatchmakerSettings.h"

namespace Dravelin::Local {

/// The local lobby, its rooms and the matchmaker, over real TCP on loopback and on the process's one clock.
/// LocalServers owns it. It starts without rooms; StartSimulation brings it to life.
class GameServers {
public:
    static constexpr int MostRooms = 100;
    /// Of the one private room that the simulation keeps open.
    static constexpr auto SimulatedPassword = "1234";

    /// A port of 0 takes a free one. Throws when a port is taken.
    explicit GameServers(AccountStore& accounts, quint16 lobbyPort = 0, quint16 matchmakerPort = 0);
    ~GameServers();

    /// What is played when a room starts. Without it a start is answered as failed.
    RoomGameFactory makeGame;
    std::function<BaseInfo()> prices = [] { return BaseInfo(); };
    bool hasClientProfiles = true;

    AccountStore& Accounts() { return m_accounts; }
    Lobby& LobbyServer() { return m_lobby; }
    Matchmaker& MatchmakerServer() { return m_matchmaker; }
    /// What leads a client to the matchmaker.
    MatchmakerSettings ClientMatchmakerSettings() const { return {FrameServer::Address, m_matchmaker.Port()}; }
    /// The account of that name and token, unless it is banned.
    Account* Admit(const QString& username, const QString& token);

    const QList<Room*>& Rooms() const { return m_rooms; }
    Room* FindRoom(const QUuid& identity) const;
    Room& OpenRoom(const RoomPlan& plan);
    /// Tells everybody in it. The room is freed later, so its own handlers and its game may call this.
    void RemoveRoom(Room& room);
    /// Sends the room list to the lobby's clients.
    void RoomsChanged() { m_lobby.BroadcastRooms(); }

    /// Keeps a few rooms with simulated members open, one of them with a running game, and sends such members into
    /// the rooms that people make.
    void StartSimulation();
    bool IsSimulating() const { return m_upkeep.IsRunning(); }

private:
    void KeepRoomsOpen();

    AccountStore& m_accounts;
    /// Owns the rooms, also those that wait to be freed.
    std::unique_ptr<QObject> m_roomOwner = std::make_unique<QObject>();
    QList<Room*> m_rooms;
    int m_nextRoomId = 1;
    Lobby m_lobby;
    Matchmaker m_matchmaker;
    Timer m_upkeep;
};

} // namespace Dravelin::Local
