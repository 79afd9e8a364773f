/*
 * Accepts loopback connections and wraps each socket in a Peer that it keeps until the connection
 * closes. A message goes to the interceptor first and reaches the subclass only if that lets it
 * through.
 */
#include "localserver/rooms/FrameServer.h"

#include "core/Log.h"

namespace Dravelin::Local {

FrameServer::FrameServer(quint16 port) {
    if (!m_listener.listen(QHostAddress(Address), port))
        throw std::runtime_error("Port " + std::to_string(port) + ": " + m_listener.errorString().toStdString());
    m_port = m_listener.serverPort();
    connect(&m_listener, &QTcpServer::newConnection, this, [this] {
        while (QTcpSocket* socket = m_listener.nextPendingConnection())
            Adopt(socket);
    });
}

void FrameServer::CutAll() {
    for (Peer* peer : m_peers)
        peer->Close();
}

void FrameServer::Stop() {
    m_listener.close();
    CutAll();
}

void FrameServer::Adopt(QTcpSocket* socket) {
    auto* peer = new Peer(socket, this);
    m_peers.append(peer);
    connect(peer, &Peer::received, this, [this, peer](const QString& message) {
        if (!intercept || !intercept(*peer, message))
            RunGuarded("Local server", [&] { OnMessage(*peer, message); });
    });
    connect(peer, &Peer::closed, this, [this, peer] {
        m_peers.removeOne(peer);
        // Deletion waits for the event loop, so OnClosed below still gets a living peer, though
        // one already out of the list.
        peer->deleteLater();
        OnClosed(*peer);
    });
    emit peerOpened(*peer);
    OnOpened(*peer);
}

} // namespace Dravelin::Local
