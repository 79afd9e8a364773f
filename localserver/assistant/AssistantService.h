#pragma once

#include "localserver/assistant/Conversation.h"

#include <QObject>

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

private:
    void Serve(QWebSocket* peer);
    void Serve(QTcpSocket* peer);

    Conversation::Options m_identified;
    std::vector<std::unique_ptr<QWebSocketServer>> m_webServers;
    std::unique_ptr<QTcpServer> m_tcpServer;
};

} // namespace Dravelin::Local
