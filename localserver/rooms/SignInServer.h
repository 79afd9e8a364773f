#pragma once

#include "localserver/rooms/FrameServer.h"
#include "protocol/messages/Message.h"
#include "protocol/rooms/ClientProfile.h"

namespace Dravelin::Local {

class GameServers;

/// What the lobby and a room share: the greeting, the login against the account store, and client profiles. Nothing
/// but the hello is heard from a peer that has not signed in.
class SignInServer : public FrameServer {
    Q_OBJECT

public:
    /// To every peer that has signed in.
    void Broadcast(const QString& message, const Peer* except = nullptr);

protected:
    SignInServer(GameServers& servers, quint16 port) : FrameServer(port), m_servers(servers) {}

    virtual void OnSignedIn(Peer&) {}
    virtual void OnRequest(Peer& peer, const RoomMessage& request) = 0;
    virtual QList<ClientProfile> MemberProfiles() const { return {}; }

    static ClientProfile ProfileOf(const Account& account);
    /// Nothing for a peer that has not asked for them.
    void SendProfiles(Peer& peer) const;

    GameServers& m_servers;

private:
    void OnOpened(Peer& peer) final;
    void OnMessage(Peer& peer, const QString& message) final;
    void SignIn(Peer& peer, const RoomMessage& login);
};

} // namespace Dravelin::Local
