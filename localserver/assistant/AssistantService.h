#pragma once

#include "localserver/assistant/Conversation.h"

#include <QObject>
#include <QSet>

class QTcpServer;
class QTcpSocket;
class QWebSocket;
class QWebSocketServer;

namespace Dravelin::Local {

class Services;

/// The assistant's service: on two secure WebSocket addresses, and over plain TCP for whoever asks no pictures of it.
class AssistantService : public QObject {
public:
    explicit AssistantService(Services& services);
    ~AssistantService() override;

    quint16 TcpPort() const;
    /// Cuts every conversation over a WebSocket off, without a goodbye.
    void BreakLinks();

private:
    void Serve(QWebSocket* peer);
    void Serve(QTcpSocket* peer);

    Conversation::Options m_identified;
    QSet<QWebSocket*> m_peers;
    std::vector<std::unique_ptr<QWebSocketServer>> m_webServers;
    std::unique_ptr<QTcpServer> m_tcpServer;
};

} // namespace Dravelin::Local
