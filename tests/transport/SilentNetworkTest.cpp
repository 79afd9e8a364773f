#include "core/Time.h"
#include "localserver/https/Certificate.h"
#include "localserver/https/HttpServer.h"
#include "tests/support/core/CoreTest.h"
#include "transport/http/HttpTransport.h"
#include "transport/http/PinnedCertificateHandler.h"
#include "transport/link/TcpChannel.h"
#include "transport/websocket/WebSocket.h"

#include <QDeadlineTimer>
#include <QTcpServer>
#include <QTcpSocket>
#include <arpa/inet.h>
#include <dlfcn.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

constexpr auto TwoAddresses = "two-addresses.example";

/// Takes the place of the system's, and knows one name more.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    static const auto ask = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || strcmp(name, TwoAddresses) != 0)
        return ask(name, service, hints, found);
    const int problem = ask("127.0.0.2", service, hints, found);
    addrinfo* last = *found;
    while (!problem && last->ai_next)
        last = last->ai_next;
    return problem ? problem : ask("127.0.0.1", service, hints, &last->ai_next);
}

namespace Dravelin {
namespace {

class SilentNetwork : public CoreTest {
protected:
    /// This process's own socket whose peer is that port.
    static int SocketTo(quint16 port) {
        for (const QString& descriptor : QDir("/proc/self/fd").entryList(QDir::Files | QDir::System)) {
            sockaddr_in peer{};
            socklen_t size = sizeof peer;
            if (getpeername(descriptor.toInt(), reinterpret_cast<sockaddr*>(&peer), &size) == 0 &&
                peer.sin_family == AF_INET && ntohs(peer.sin_port) == port)
                return descriptor.toInt();
        }
        return -1;
    }

    static int OptionOf(int socket, int level, int option) {
        int value = 0;
        socklen_t size = sizeof value;
        EXPECT_EQ(getsockopt(socket, level, option, &value, &size), 0);
        return value;
    }
};

TEST_F(SilentNetwork, EndsAnyLinkWithinTwentySeconds) {
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    bool isConnected = false;
    const auto channel = TcpChannel::Open("127.0.0.1", server.serverPort(), [&] { isConnected = true; });
    ASSERT_TRUE(WaitFor([&] { return isConnected; }));

    const int socket = SocketTo(server.serverPort());
    ASSERT_GE(socket, 0);
    EXPECT_TRUE(OptionOf(socket, SOL_SOCKET, SO_KEEPALIVE));
    const int unanswered = OptionOf(socket, IPPROTO_TCP, TCP_USER_TIMEOUT) / 1000;
    ASSERT_GT(unanswered, 0);
    const int firstProbe = OptionOf(socket, IPPROTO_TCP, TCP_KEEPIDLE);
    const int idle = std::max(firstProbe, unanswered) + OptionOf(socket, IPPROTO_TCP, TCP_KEEPINTVL);
    // At the worst something is sent just before the idle link would have been ended.
    EXPECT_LE(idle + unanswered, 20);
    channel->Close();
}

/// The first of the two addresses: it never answers.
class SilentAddress {
public:
    explicit SilentAddress(quint16 port) {
        // Whose queue is full hears no further knock.
        m_server.setListenBacklogSize(0);
        EXPECT_TRUE(m_server.listen(QHostAddress("127.0.0.2"), port));
        m_server.pauseAccepting();
        for (QTcpSocket& knock : m_knocks)
            knock.connectToHost(m_server.serverAddress(), port);
        EXPECT_TRUE(m_knocks[0].waitForConnected());
    }

private:
    QTcpServer m_server;
    QTcpSocket m_knocks[2];
};

TEST_F(SilentNetwork, NoLinkWaitsForANamesSilentAddress) {
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    const auto certificate = Local::Certificate::Make();
    Local::HttpServer secureServer(certificate);
    secureServer.KeepRequests();
    const quint16 securePort = QUrl(secureServer.BaseUrl()).port();
    const SilentAddress silent(server.serverPort()), alsoSilent(securePort);

    // A socket turns to the next address by itself after 30.
    const QDeadlineTimer patience(std::chrono::seconds(25));
    const auto rooms = TcpChannel::Open(TwoAddresses, server.serverPort(), [] {});
    const auto open = [&](const char* scheme, int port) {
        const QStringList pins{certificate.Pin()};
        return OpenWebSocket({.url = QString("%1://%2:%3/chat").arg(scheme, TwoAddresses).arg(port),
                              .certificateHandler = std::make_shared<PinnedCertificateHandler>("test", pins)},
                             [](const auto&) {});
    };
    const auto chat = open("ws", server.serverPort()), secureChat = open("wss", securePort);
    int met = 0;
    EXPECT_TRUE(WaitFor([&] {
        for (; server.hasPendingConnections(); ++met)
            server.nextPendingConnection();
        return (met == 2 && !secureServer.Requests().isEmpty()) || patience.hasExpired();
    }));
    EXPECT_FALSE(patience.hasExpired());
    EXPECT_EQ(secureServer.Requests().value(0).Header("Host"), QString("%1:%2").arg(TwoAddresses).arg(securePort));
    rooms->Close();
}

TEST_F(SilentNetwork, EachFailureHasItsOwnReason) {
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    // The first address refuses.
    ASSERT_TRUE(Await(ConnectTo(TwoAddresses, server.serverPort())).connection);
    EXPECT_THAT(Await(ConnectTo("nowhere.invalid", 1)).error.toStdString(), testing::ContainsRegex("[Rr]esolv"));
}

TEST_F(SilentNetwork, DeliversNoRequestThatTimedOutButOneThatWasCancelled) {
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    server.pauseAccepting();
    for (const bool isCancelled : {false, true}) {
        const CancellationSource source;
        auto request = SendHttp({.url = QString("http://127.0.0.1:%1/").arg(server.serverPort()),
                                 .timeout = std::chrono::seconds(isCancelled ? 30 : 2)},
                                source.Token());
        int connection = -1;
        ASSERT_TRUE(WaitFor([&] {
            if (connection < 0)
                connection = accept(int(server.socketDescriptor()), nullptr, nullptr);
            char first = 0;
            return recv(connection, &first, 1, MSG_DONTWAIT) == 1;
        }));
        EXPECT_GT(OptionOf(SocketTo(server.serverPort()), IPPROTO_TCP, TCP_USER_TIMEOUT), 0);

        if (isCancelled)
            source.Cancel();
        Await(std::move(request));
        // After an orderly end, the system goes on sending what the server has not received.
        EXPECT_EQ(OptionOf(connection, SOL_SOCKET, SO_ERROR), isCancelled ? 0 : ECONNRESET);
        close(connection);
    }
}

TEST_F(SilentNetwork, UsesNoConnectionFromBeforeTheMachineSlept) {
    QTcpServer server;
    int connections = 0;
    QObject::connect(&server, &QTcpServer::newConnection, [&] {
        ++connections;
        QTcpSocket* client = server.nextPendingConnection();
        QObject::connect(client, &QTcpSocket::readyRead, [client] {
            client->readAll();
            client->write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        });
    });
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    const HttpRequest request{.url = QString("http://127.0.0.1:%1/").arg(server.serverPort())};
    EXPECT_TRUE(Await(SendHttp(request)).IsSuccess());
    EXPECT_TRUE(Await(SendHttp(request)).IsSuccess());
    EXPECT_EQ(connections, 1);

    // The library knows their age in whole seconds.
    std::this_thread::sleep_for(std::chrono::seconds(2));
    Time::Skip(3600);
    EXPECT_TRUE(Await(SendHttp(request)).IsSuccess());
    EXPECT_EQ(connections, 2);
}

} // namespace
} // namespace Dravelin
