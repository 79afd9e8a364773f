#pragma once

#include "core/Time.h"
#include "localserver/rooms/FrameServer.h"

#include <map>

namespace Dravelin::Local {

class GameServers;
class Room;

/// The local matchmaker: after a short search it offers a room of the wanted scenario, the same one to everybody who
/// asks before its game starts. Simulated members fill the table. GameServers owns it.
class Matchmaker : public FrameServer {
    Q_OBJECT

public:
    /// Between the steps of a search.
    static constexpr double StepSeconds = 1.5;

    Matchmaker(GameServers& servers, quint16 port) : FrameServer(port), m_servers(servers) {}

private:
    void OnOpened(Peer& peer) override;
    void OnMessage(Peer& peer, const QString& message) override;
    void OnClosed(Peer& peer) override { m_searches.erase(&peer); }
    void Offer(Peer& peer, int scenario);
    Room& RoomFor(int scenario);

    GameServers& m_servers;
    std::map<const Peer*, Timer> m_searches;
};

} // namespace Dravelin::Local
