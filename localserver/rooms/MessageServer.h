#pragma once

#include "localserver/rooms/FrameServer.h"
#include "protocol/messages/Message.h"
#include "protocol/rooms/ClientProfile.h"

namespace Dravelin::Local {

class GameServers;

/// What the lobby and a room share: messages and who answers them, the login against the account store, and client
/// profiles.
class MessageServer : public FrameServer {
    Q_OBJECT

public:
    /// Answers false to leave the message to whoever else takes it.
    using RequestHandler = std::function<bool(Peer& peer, const RoomMessage& request)>;

    /// Gives a service the messages of one type from the peers that have signed in. The handler added last comes first,
    /// and the server's own last.
    void Answer(MessageType type, RequestHandler handler) { m_handlers.push_back({type, true, std::move(handler)}); }
    /// The same for what a client says ahead of its login, when the peer has no account yet.
    void AnswerHello(MessageType type, RequestHandler handler) {
        m_handlers.push_back({type, false, std::move(handler)});
    }
    /// To every peer that has signed in.
    void Broadcast(const QString& message, const Peer* except = nullptr);

signals:
    /// After the greeting and the lists.
    void signedIn(Dravelin::Local::Peer& peer);

protected:
    MessageServer(GameServers& servers, quint16 port) : FrameServer(port), m_servers(servers) {}

    virtual void OnSignedIn(Peer&) {}
    virtual void OnRequest(Peer& peer, const RoomMessage& request) = 0;
    virtual QList<ClientProfile> MemberProfiles() const { return {}; }

    static ClientProfile ProfileOf(const Account& account);
    /// Nothing for a peer that has not asked for them.
    void SendProfiles(Peer& peer) const;

    GameServers& m_servers;

private:
    struct HandlerEntry {
        MessageType type;
        bool afterSignIn;
        RequestHandler handler;
    };

    void OnOpened(Peer& peer) final;
    void OnMessage(Peer& peer, const QString& message) final;
    bool IsTaken(Peer& peer, const RoomMessage& request) const;
    void SignIn(Peer& peer, const RoomMessage& login);

    std::vector<HandlerEntry> m_handlers;
};

} // namespace Dravelin::Local
