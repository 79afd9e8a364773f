#pragma once

#include "protocol/rooms/RoomServerRecived.h"
#include "transport/link/Link.h"

namespace Dravelin {

/// The link to the matchmaker, from asking for a game to the offer of a room. The quick-match panel owns it, and may
/// delete it inside any of its signals. The address may be a host name; it is resolved off the main thread.
class MatchMakerConnection : public Link {
    Q_OBJECT

public:
    MatchMakerConnection(const QString& address, int port, QObject* parent = nullptr);

    /// Asks for a game of the network manager's `gameMode`.
    void Start();
    void End();

signals:
    /// The progress, as a text for the player.
    void statusChanged(const QString& text);
    /// At most once a start; the link has ended by then.
    void OnServerSayJoinToRoom(const Dravelin::RoomServerRecived& offer);
    /// The matchmaker cannot be reached or refused the login. The link has ended; the notice is for the player.
    void failed(const QString& notice);

private:
    void OnMessage(QStringView text) override;
    void OnDropped(bool wasAccepted) override;
    void OnUnreachable() override;
    void SignIn();
    void KeepAlive();
    void TakeOffer(const RoomServerRecived& offer);
    void Fail(const QString& notice);

    int m_scenario = 0;
    Timer m_ping;
};

} // namespace Dravelin
