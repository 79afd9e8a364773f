#include "tests/support/core/CoreTest.h"
#include "transport/http/HttpTransport.h"
#include "transport/link/TcpChannel.h"

#include <QTcpServer>
#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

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

TEST_F(SilentNetwork, DeliversNoRequestThatWasGivenUp) {
    QTcpServer server;
    ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
    server.pauseAccepting();
    const CancellationSource source;
    auto request = SendHttp({.url = QString("http://127.0.0.1:%1/").arg(server.serverPort())}, source.Token());
    int connection = -1;
    ASSERT_TRUE(WaitFor([&] {
        if (connection < 0)
            connection = accept(int(server.socketDescriptor()), nullptr, nullptr);
        char first = 0;
        return recv(connection, &first, 1, MSG_DONTWAIT) == 1;
    }));

    source.Cancel();
    Await(std::move(request));
    // After an orderly end, the system would go on sending what the server has not received.
    EXPECT_EQ(OptionOf(connection, SOL_SOCKET, SO_ERROR), ECONNRESET);
    close(connection);
}

} // namespace
} // namespace Dravelin
