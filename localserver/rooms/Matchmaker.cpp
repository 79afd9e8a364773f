/*
 * Leads a client from the greeting through one login and two timed steps to the offer of a room.
 * The login carries the scenario, and the offer carries all that the client needs to enter the
 * room, its password included. The keys are checked at the login but taken only with the offer.
 */
#include "localserver/rooms/Matchmaker.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "protocol/rooms/RoomServerRecived.h"

namespace Dravelin::Local {

using enum MatchMessageType;

void Matchmaker::OnOpened(Peer& peer) {
    peer.Send(MatchGrammar().Create(Greeting));
}

void Matchmaker::OnMessage(Peer& peer, const QString& message) {
    const MatchMessage login = MatchGrammar().Parse(message, Sender::Client);
    // One login per connection: once an account is set, further messages are ignored.
    if (login.type != Authentication || peer.account)
        return;
    const int scenario = login.Integer(4);
    peer.account = m_servers.Admit(login.Text(0), login.Text(1));
    // A refused login, an unknown scenario and too few keys all get the same answer.
    if (!peer.account || !m_servers.scenarios.contains(scenario) ||
        peer.account->profile.Key < m_servers.Prices().KeyMatchmaker) {
        peer.Send(MatchGrammar().Create(AuthenticationResult, 0, 0));
        return peer.Close();
    }

    peer.Send(MatchGrammar().Create(AuthenticationResult, 1, peer.account->profile.AccType));
    peer.Send(MatchGrammar().Create(SeekingRoom));
    // The timer belongs to the peer's entry in m_searches. OnClosed erases that entry, so the
    // captured reference isn't used after the peer is gone. The offer comes after two steps, 3
    // seconds in all.
    m_searches[&peer].Start(StepSeconds, [this, &peer, scenario] {
        peer.Send(MatchGrammar().Create(SeekingPlayer));
        m_searches[&peer].Start(StepSeconds, [this, &peer, scenario] { Offer(peer, scenario); });
    });
}

void Matchmaker::Offer(Peer& peer, int scenario) {
    if (!peer.IsOpen())
        return;
    int& keys = peer.account->profile.Key;
    // The balance may have changed since the login, so it is kept from falling below zero.
    keys = std::max(0, keys - m_servers.Prices().KeyMatchmaker);
    m_servers.Accounts().Save();

    const Room& room = RoomFor(scenario);
    const RoomServerRecived offer{.ID = room.Record().id,
                                  .name = room.Record().name,
                                  .IP = Address,
                                  .Port = room.Port(),
                                  .Password = room.Plan().password,
                                  .VoipBitrate = 16'000,
                                  .VoipFrameCount = 2,
                                  .VoipGainProcess = true,
                                  .VoipAutoGain = true,
                                  .VoipBuferprecent = 50,
                                  .VoipBuferLength = 9600};
    peer.Send(MatchGrammar().Create(RoomFound));
    peer.Send(offer.ToMessage());
}

Room& Matchmaker::RoomFor(int scenario) {
    for (Room* room : m_servers.Rooms()) {
        const RoomDefenation record = room->Record();
        // More than one seat has to be free. A room with a single one left is passed over and a
        // new one opened.
        if (record.gameType == GameType::MatchMaker && record.SenarioIndex == scenario && !room->Game() &&
            room->FreeSeatCount() > 1)
            return *room;
    }
    Room& room = m_servers.OpenRoom({.record = {.name = "بازی سریع",
                                                .CreatorUsername = "#matchmaker",
                                                .SenarioIndex = scenario,
                                                .gameType = GameType::MatchMaker},
                                     .password = RandomSecret()});
    // The crowd comes here even when the simulation isn't running, unlike in Lobby::Open.
    room.InviteCrowd();
    return room;
}

} // namespace Dravelin::Local
