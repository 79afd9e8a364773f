#include "tests/support/core/CoreTest.h"
#include "transport/link/TcpChannel.h"

#include <QTcpServer>
#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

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

} // namespace
} // namespace Dravelin
