#pragma once

#include "localserver/rooms/Peer.h"

#include <QTcpServer>

namespace Dravelin::Local {

/// A loopback port that takes framed connections.
class FrameServer : public QObject {
    Q_OBJECT

public:
    static constexpr auto Address = "127.0.0.1";

    /// 0 takes a free port. Throws when the port is taken.
    explicit FrameServer(quint16 port);

    int Port() const { return m_port; }
    const QList<Peer*>& Peers() const { return m_peers; }
    /// Ends every connection; clients may come back.
    void CutAll();
    /// Ends every connection and takes no more.
    void Stop();

    /// While set it gets every message first, and answers true for one that the server is not to see.
    std::function<bool(Peer&, const QString& message)> intercept;

signals:
    /// Before the greeting.
    void peerOpened(Dravelin::Local::Peer& peer);

protected:
    virtual void OnOpened(Peer& peer) = 0;
    virtual void OnMessage(Peer& peer, const QString& message) = 0;
    /// The peer has left Peers() and is deleted afterwards.
    virtual void OnClosed(Peer&) {}

private:
    void Adopt(QTcpSocket* socket);

    QTcpServer m_listener;
    int m_port = 0;
    QList<Peer*> m_peers;
};

} // namespace Dravelin::Local
