#pragma once

#include "core/Time.h"
#include "localserver/accounts/AccountStore.h"
#include "localserver/rooms/RoomGame.h"
#include "protocol/records/BaseInfo.h"
#include "protocol/rooms/RoomUser.h"

#include <QObject>
#include <QUuid>

namespace Dravelin::Local {

class Lobby;
class Matchmaker;
struct RoomPlan;
class Services;

/// The local lobby, its rooms and the matchmaker, over real TCP on loopback and on the process's one clock. It starts
/// without rooms; StartSimulation brings it to life.
///
/// A service that belongs into the rooms hooks into `roomOpened` and `seating`, and there into the room's own signals
/// and messages; it adds its games to `scenarios`.
class GameServers : public QObject {
    Q_OBJECT

public:
    static constexpr int MostRooms = 100;
    /// Of the one private room that the simulation keeps open.
    static constexpr auto SimulatedPassword = "1234";

    struct Scenario {
        int seats = 0;
        RoomGameFactory makeGame;
        /// It speaks the protocol of the newer scenarios. 8 may be either.
        bool isNewer = false;
    };

    explicit GameServers(Services& services);
    ~GameServers() override;

    /// Those that can be played, by their ids.
    std::map<int, Scenario> scenarios;
    bool hasClientProfiles = true;
    /// They do only what docs/protocol promises, and the least convenient thing where it is silent: a room is in its
    /// lobby again after a game and repeats nothing to those who sign in, nobody gets client profiles, whoever was
    /// refused or thrown out has to hang up, and the clans' chat confirms no subscription.
    bool isStrict = false;

    AccountStore& Accounts() const;
    const BaseInfo& Prices() const;
    Lobby& LobbyServer() { return *m_lobby; }
    Matchmaker& MatchmakerServer() { return *m_matchmaker; }
    /// The account of that name and token, unless it is banned.
    Account* Admit(const QString& username, const QString& token);

    const QList<Room*>& Rooms() const { return m_rooms; }
    Room* FindRoom(const QUuid& identity) const;
    Room& OpenRoom(const RoomPlan& plan);
    /// Tells everybody in it. The room is freed later, so its own handlers and its game may call this.
    void RemoveRoom(Room& room);
    /// Sends the room list to the lobby's clients.
    void RoomsChanged();

    /// Keeps a few rooms with simulated members open, one of them with a running game, and sends such members into
    /// the rooms that people make.
    void StartSimulation();
    bool IsSimulating() const { return m_upkeep.IsRunning(); }

signals:
    /// Before anybody is in it.
    void roomOpened(Dravelin::Local::Room& room);
    /// It is out of the list, and everybody has been told.
    void roomClosed(Dravelin::Local::Room& room);
    /// A person gets a seat; `user` is what the room will tell of them.
    void seating(const Dravelin::Local::Account& account, Dravelin::RoomUser& user);

private:
    void KeepRoomsOpen();

    Services& m_services;
    /// Owns the rooms, also those that wait to be freed.
    std::unique_ptr<QObject> m_roomOwner = std::make_unique<QObject>();
    QList<Room*> m_rooms;
    int m_nextRoomId = 1;
    std::unique_ptr<Lobby> m_lobby;
    std::unique_ptr<Matchmaker> m_matchmaker;
    Timer m_upkeep;
};

} // namespace Dravelin::Local
