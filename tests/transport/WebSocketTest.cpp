#include "transport/websocket/WebSocket.h"

#include "localserver/https/Certificate.h"
#include "localserver/https/HttpServer.h"
#include "tests/support/core/CoreTest.h"
#include "transport/http/PinnedCertificateHandler.h"

#include <QCryptographicHash>
#include <QSslConfiguration>
#include <QTcpServer>
#include <QTcpSocket>

namespace Dravelin {
namespace {

using testing::ElementsAre;
using Event = MessageChannel::Event;

enum Opcode { Continuation, TextFrame, BinaryFrame, CloseFrame = 8 };
constexpr int Final = 0x80;

/// A frame as servers send it; `announced` lies about its size.
QByteArray Frame(int opcode, const QByteArray& payload, std::optional<quint64> announced = {}) {
    const quint64 size = announced.value_or(payload.size());
    QByteArray frame(1, char(opcode));
    if (size < 126)
        return frame + char(size) + payload;
    const int bytes = size < 65536 ? 2 : 8;
    frame += bytes == 2 ? char(126) : char(127);
    for (int shift = 8 * (bytes - 1); shift >= 0; shift -= 8)
        frame += char(size >> shift);
    return frame + payload;
}

/// Speaks the protocol by hand, since a server that keeps its rules cannot break them.
class WebSocketTest : public CoreTest {
public:
    WebSocketTest() { EXPECT_TRUE(server.listen(QHostAddress::LocalHost)); }

    void Open(WebSocketOptions options) {
        told.clear();
        if (options.url.isEmpty())
            options.url = QString("ws://127.0.0.1:%1/chat").arg(server.serverPort());
        options.maxMessageBytes = 1000;
        channel = OpenWebSocket(options, [this](const Event& event) {
            static constexpr const char* names[] = {"connected", "", "sent", "closed", "failed"};
            told += names[event.kind] + QString::fromUtf8(event.message);
            error = event.error;
        });
    }
    /// Meets the next client and reads its request.
    void Meet() {
        ASSERT_TRUE(WaitFor([&] { return server.hasPendingConnections(); }));
        peer = server.nextPendingConnection();
        ASSERT_TRUE(WaitToHear("\r\n\r\n"));
    }
    void Connect(WebSocketOptions::Format format = WebSocketOptions::Text) {
        Open({.format = format});
        Meet();
        const QByteArray key = heard.mid(heard.indexOf("Sec-WebSocket-Key: ") + 19, 24);
        heard.clear();
        const QByteArray accept =
            QCryptographicHash::hash(key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11", QCryptographicHash::Sha1).toBase64();
        peer->write("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                    "Sec-WebSocket-Accept: " +
                    accept + "\r\n\r\n");
        ASSERT_TRUE(WaitFor([&] { return told.contains("connected"); }));
        told.clear();
    }
    bool WaitToHear(const QByteArray& part) {
        return WaitFor([&] { return (heard += peer->readAll()).contains(part); });
    }
    bool WaitForEnd() {
        return WaitFor([&] { return !told.isEmpty() && (told.last() == "closed" || told.last() == "failed"); });
    }

    /// The next frame that the client sends, with its mask taken off.
    QByteArray HeardFrame() {
        qsizetype size = 0;
        EXPECT_TRUE(WaitFor([&] {
            heard += peer->readAll();
            size = heard.size() < 2 ? 0 : heard[1] & 0x7f;
            return heard.size() >= 6 + size;
        }));
        QByteArray payload = heard.mid(6, size);
        for (qsizetype index = 0; index < payload.size(); ++index)
            payload[index] = char(payload[index] ^ heard[2 + index % 4]);
        heard.remove(0, 6 + size);
        return payload;
    }

    QTcpServer server;
    QTcpSocket* peer = nullptr;
    QByteArray heard;
    std::unique_ptr<MessageChannel> channel;
    QStringList told;
    QString error;
};

TEST_F(WebSocketTest, MessagesPassWholeAndTheLastWordsComeBeforeTheEnd) {
    const QByteArray largest(1000, 'x');
    for (const auto format : {WebSocketOptions::Text, WebSocketOptions::Binary}) {
        const int opcode = format == WebSocketOptions::Text ? TextFrame : BinaryFrame;
        Connect(format);
        channel->Send("سلام");
        ASSERT_TRUE(WaitFor([&] { return peer->bytesAvailable() == 6 + 8; }));
        heard = peer->readAll();
        EXPECT_EQ(heard[0], char(Final | opcode));
        EXPECT_EQ(HeardFrame(), "سلام");

        peer->write(Frame(opcode, "in ") + Frame(Continuation, "three ") + Frame(Final | Continuation, "parts") +
                    Frame(Final | opcode, largest) + Frame(Final | CloseFrame, "\x03\xe8"));
        ASSERT_TRUE(WaitForEnd());
        EXPECT_THAT(told, ElementsAre("sent", "in three parts", QString(largest), "closed"));
    }
}

TEST_F(WebSocketTest, ABrokenRuleCostsTheConnectionAndNothingBeforeIt) {
    const QByteArray half(600, 'x');
    const QByteArray cases[] = {
        Frame(Final | TextFrame, half + half),   Frame(TextFrame, half) + Frame(Final | Continuation, half),
        Frame(Final | TextFrame, half, 1 << 30), Frame(Final | TextFrame, "\xff\xfe"),
        Frame(Final | BinaryFrame, "bytes"),     Frame(Final | 5, "unknown"),
    };
    for (const QByteArray& bytes : cases) {
        Connect();
        peer->write(Frame(Final | TextFrame, "good") + bytes + Frame(Final | TextFrame, "late"));
        ASSERT_TRUE(WaitForEnd()) << bytes.left(20).toHex().toStdString();
        EXPECT_THAT(told, ElementsAre("good", "failed")) << bytes.left(20).toHex().toStdString();
    }
    Connect(WebSocketOptions::Binary);
    peer->write(Frame(Final | TextFrame, ""));
    ASSERT_TRUE(WaitForEnd());
    EXPECT_EQ(error, "Server sent a non-binary WebSocket frame.");
}

TEST_F(WebSocketTest, AFloodEndsTheConnectionInsteadOfFillingTheMemory) {
    Connect();
    peer->write(Frame(Final | TextFrame, QByteArray(1000, 'x')).repeated(20'000));
    // The clock and the main thread stand still, so nothing is read meanwhile.
    ASSERT_TRUE(peer->waitForBytesWritten());
    while (peer->state() == QAbstractSocket::ConnectedState &&
           (peer->bytesToWrite() > 0 || !peer->waitForDisconnected()))
        peer->waitForBytesWritten();
    ASSERT_TRUE(WaitForEnd());
    EXPECT_EQ(error, "More messages arrive than are read.");
    EXPECT_LT(told.size(), 1100);
}

TEST_F(WebSocketTest, AServerThatIsAbsentOrRefusesTheUpgradeFailsTheConnection) {
    for (const char* answer :
         {"HTTP/1.1 401 Unauthorized\r\n\r\n", "HTTP/1.1 302 Found\r\nLocation: ws://127.0.0.1/\r\n\r\n",
          "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
          "Sec-WebSocket-Accept: wrong\r\n\r\n"}) {
        Open({});
        Meet();
        peer->write(answer);
        ASSERT_TRUE(WaitForEnd()) << answer;
        EXPECT_THAT(told, ElementsAre("failed"));
        ASSERT_TRUE(WaitFor([&] { return peer->state() == QAbstractSocket::UnconnectedState; }));
        heard.clear();
    }
    const quint16 port = server.serverPort();
    server.close();
    for (const char* scheme : {"ws", "wss"}) {
        Open({.url = QString("%1://127.0.0.1:%2").arg(scheme).arg(port)});
        ASSERT_TRUE(WaitForEnd());
        EXPECT_THAT(told, ElementsAre("failed"));
        EXPECT_EQ(error, "Connection refused") << scheme;
    }
}

TEST_F(WebSocketTest, WhatWasSentStillGoesOutAndASilentPeerIsNotWaitedFor) {
    Connect();
    channel->Send("last words");
    channel.reset();
    EXPECT_EQ(HeardFrame(), "last words");
    EXPECT_EQ(HeardFrame(), "\x03\xe8"
                            "Client disconnect");
    EXPECT_TRUE(WaitFor([&] { return peer->state() == QAbstractSocket::UnconnectedState; }));
    EXPECT_TRUE(told.isEmpty());
}

TEST_F(WebSocketTest, NoRequestReachesAServerWithAnotherKey) {
    const Local::Certificate certificate = Local::Certificate::Make();
    Local::HttpServer https(certificate);
    https.KeepRequests();
    const QString url = https.BaseUrl().replace("https", "wss") + "chat";
    const auto pinned = [](const QString& pin) {
        return std::make_shared<PinnedCertificateHandler>("test", QStringList{pin});
    };

    const QSslConfiguration before = QSslConfiguration::defaultConfiguration();
    for (const bool isUnchecked : {false, true}) {
        if (isUnchecked) {
            // As with a chain that is in order, nothing is asked before the handshake is over.
            QSslConfiguration unchecked = before;
            unchecked.setPeerVerifyMode(QSslSocket::VerifyNone);
            QSslConfiguration::setDefaultConfiguration(unchecked);
        }
        Open({.url = url, .certificateHandler = pinned("another")});
        ASSERT_TRUE(WaitForEnd());
        EXPECT_THAT(told, ElementsAre("failed"));
        EXPECT_EQ(error, "The server's certificate is not trusted.");
        EXPECT_TRUE(https.Requests().isEmpty());
    }
    QSslConfiguration::setDefaultConfiguration(before);

    Open({.url = url});
    ASSERT_TRUE(WaitForEnd());
    EXPECT_TRUE(https.Requests().isEmpty()) << "no authority signed it";

    Open({.url = url, .certificateHandler = pinned(certificate.Pin())});
    ASSERT_TRUE(WaitForEnd());
    EXPECT_EQ(https.Requests().size(), 1) << "which knows no such path";
}

TEST_F(WebSocketTest, ChannelsMayEndAtAnyMomentOfTheirConnection) {
    for (int turn = 0; turn < 300; ++turn) {
        Open({});
        if (turn % 3 == 0)
            Frames();
    }
    channel.reset();
    EXPECT_TRUE(WaitFor([&] { return !BackgroundWork::Any(); }));
    EXPECT_TRUE(told.isEmpty());
}

TEST_F(WebSocketTest, WhoeverHearsAChannelMayEndIt) {
    Connect();
    int heardCount = 0;
    channel = OpenWebSocket({.url = QString("ws://127.0.0.1:%1").arg(server.serverPort())}, [&](const Event&) {
        ++heardCount;
        channel.reset();
    });
    Meet();
    peer->write("nonsense\r\n\r\n");
    ASSERT_TRUE(WaitFor([&] { return !channel; }));
    EXPECT_EQ(heardCount, 1);
}

} // namespace
} // namespace Dravelin
