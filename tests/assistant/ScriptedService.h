#pragma once

#include "protocol/assistant/WireMessage.h"
#include "tests/support/core/CoreTest.h"

#include <QWebSocket>
#include <QWebSocketServer>

namespace Dravelin::Assistant {

/// One address of the service; a test says each of its messages.
class Service {
public:
    explicit Service(TestLoop& loop) : m_loop(loop), m_server("assistant", QWebSocketServer::NonSecureMode) {
        EXPECT_TRUE(m_server.listen(QHostAddress::LocalHost));
        QObject::connect(&m_server, &QWebSocketServer::newConnection, [this] {
            peer.reset(m_server.nextPendingConnection());
            m_isNew = true;
            heard.clear();
            QObject::connect(peer.get(), &QWebSocket::textMessageReceived,
                             [this](const QString& text) { heard += WireMessage::FromUtf8(text.toUtf8()); });
        });
    }
    ~Service() {
        if (peer)
            peer->disconnect();
    }

    QString Address() const { return QString("ws://127.0.0.1:%1/chat").arg(m_server.serverPort()); }
    /// Waits for the next connection.
    [[nodiscard]] bool Meet() {
        return m_loop.WaitFor([&] { return std::exchange(m_isNew, false); });
    }
    void Say(const WireMessage& message) { peer->sendTextMessage(QString::fromUtf8(message.ToUtf8())); }
    void Welcome(int rateLimitMessages = 5) {
        Say({.version = 1,
             .type = "welcome",
             .sessionId = "session",
             .text = "سلام",
             .commands = {{"/help", "راهنما"}},
             .maxMessageCharacters = 20,
             .rateLimitMessages = rateLimitMessages,
             .rateLimitWindowSeconds = 10,
             .heartbeatSeconds = 30});
    }
    /// The next message of the client.
    WireMessage Hear() {
        EXPECT_TRUE(m_loop.WaitFor([&] { return !heard.isEmpty(); }));
        return heard.isEmpty() ? WireMessage() : heard.takeFirst();
    }

    std::unique_ptr<QWebSocket> peer;
    QList<WireMessage> heard;

private:
    TestLoop& m_loop;
    bool m_isNew = false;
    QWebSocketServer m_server;
};

inline WireMessage Answer(const QString& type, const WireMessage& request = {}) {
    return {.version = 1, .type = type, .requestId = request.requestId, .sessionId = "session", .text = type};
}

inline WireMessage Image(const QString& id) {
    return {.version = 1,
            .type = "image",
            .sessionId = "session",
            .messageId = id,
            .imageUrl = "https://example.org/" + id};
}

} // namespace Dravelin::Assistant
