#include "transport/udp/UdpSocket.h"

#include <QtEndian>
#include <netinet/in.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <system_error>
#include <vector>

namespace Dravelin {
namespace {

constexpr int SystemBuffer = 64 * 1024;
/// A socket that fails to receive would otherwise be asked again at once, without end.
constexpr std::chrono::milliseconds PauseAfterFailure{50};

int FamilyOf(const QHostAddress& peer) {
    bool isIPv4 = false;
    peer.toIPv4Address(&isIPv4);
    return isIPv4 ? AF_INET : AF_INET6;
}

union SocketAddress {
    sockaddr any;
    sockaddr_in ipv4;
    sockaddr_in6 ipv6;
};

socklen_t Fill(SocketAddress& address, int family, const UdpEndpoint& endpoint) {
    address = {};
    if (family == AF_INET) {
        address.ipv4 = {.sin_family = AF_INET,
                        .sin_port = qToBigEndian(endpoint.port),
                        .sin_addr = {qToBigEndian(endpoint.address.toIPv4Address())}};
        return sizeof address.ipv4;
    }
    address.ipv6 = {.sin6_family = AF_INET6, .sin6_port = qToBigEndian(endpoint.port)};
    const Q_IPV6ADDR bytes = endpoint.address.toIPv6Address();
    memcpy(&address.ipv6.sin6_addr, &bytes, sizeof bytes);
    return sizeof address.ipv6;
}

quint16 PortOf(const SocketAddress& address) {
    return qFromBigEndian(address.any.sa_family == AF_INET ? address.ipv4.sin_port : address.ipv6.sin6_port);
}

} // namespace

UdpSocket::UdpSocket(const QHostAddress& peer) : UdpSocket(FamilyOf(peer), {}) {}

UdpSocket::UdpSocket(const UdpEndpoint& own) : UdpSocket(FamilyOf(own.address), own) {}

UdpSocket::UdpSocket(int family, const UdpEndpoint& own)
    : m_family(family), m_socket(socket(m_family, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0)),
      m_wake(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)), m_buffer(LargestDatagram, Qt::Uninitialized) {
    SocketAddress address;
    const socklen_t size = Fill(address, m_family, own);
    if (m_socket < 0 || m_wake < 0 || bind(m_socket, &address.any, size) != 0) {
        const std::error_code error(errno, std::system_category());
        close(m_socket);
        close(m_wake);
        throw std::system_error(error, "A UDP socket could not be opened");
    }
    for (const int buffer : {SO_RCVBUF, SO_SNDBUF})
        setsockopt(m_socket, SOL_SOCKET, buffer, &SystemBuffer, sizeof SystemBuffer);
}

UdpSocket::~UdpSocket() {
    close(m_socket);
    close(m_wake);
}

quint16 UdpSocket::Port() const {
    SocketAddress own;
    socklen_t size = sizeof own;
    return getsockname(m_socket, &own.any, &size) == 0 ? PortOf(own) : 0;
}

UdpSocket::Sent UdpSocket::Send(QByteArrayView datagram, const UdpEndpoint& destination) {
    SocketAddress address;
    const socklen_t size = Fill(address, m_family, destination);
    if (sendto(m_socket, datagram.data(), size_t(datagram.size()), 0, &address.any, size) == datagram.size())
        return Sent::Whole;
    const bool isTransient = errno == EAGAIN || errno == EWOULDBLOCK || errno == ENOBUFS || errno == EINTR;
    return isTransient ? Sent::Busy : Sent::Failed;
}

std::optional<UdpSocket::Datagram> UdpSocket::Receive() {
    SocketAddress source;
    socklen_t size = sizeof source;
    const ssize_t length = recvfrom(m_socket, m_buffer.data(), size_t(m_buffer.size()), 0, &source.any, &size);
    if (length < 0) {
        m_hasFailed = errno != EAGAIN && errno != EWOULDBLOCK && errno != EINTR;
        return std::nullopt;
    }
    return Datagram{{m_buffer.constData(), length}, {QHostAddress(&source.any), PortOf(source)}};
}

void UdpSocket::WaitForAny(std::span<UdpSocket* const> sockets, std::chrono::milliseconds longest) {
    std::vector<pollfd> events;
    for (UdpSocket* socket : sockets) {
        events.push_back({socket->m_wake, POLLIN});
        if (std::exchange(socket->m_hasFailed, false))
            longest = std::min(longest, PauseAfterFailure);
        else
            events.push_back({socket->m_socket, POLLIN});
    }
    poll(events.data(), events.size(), int(longest.count()));
    for (const UdpSocket* socket : sockets) {
        eventfd_t count = 0;
        eventfd_read(socket->m_wake, &count);
    }
}

void UdpSocket::Wake() {
    eventfd_write(m_wake, 1);
}

} // namespace Dravelin
