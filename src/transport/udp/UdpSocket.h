#pragma once

#include <QHostAddress>

#include <chrono>
#include <optional>
#include <span>

namespace Dravelin {

struct UdpEndpoint {
    QHostAddress address;
    quint16 port = 0;

    /// An IPv4 address and its IPv6-mapped form are the same.
    bool operator==(const UdpEndpoint& other) const {
        return port == other.port && address.isEqual(other.address, QHostAddress::ConvertV4MappedToIPv4);
    }
};

/// A UDP socket for one thread, which waits for datagrams and for calls from elsewhere. It never blocks but in Wait.
class UdpSocket {
public:
    static constexpr int LargestDatagram = 65'507;

    struct Datagram {
        /// Valid until the next call of Receive.
        QByteArrayView bytes;
        UdpEndpoint source;
    };

    enum class Sent {
        Whole,
        /// Not now; the same may succeed in a moment.
        Busy,
        Failed,
    };

    /// Listens on every address of the family of `peer`, on a port that the system chooses. Throws std::system_error.
    explicit UdpSocket(const QHostAddress& peer);
    /// Listens there and nowhere else; port 0 takes a free one. Throws std::system_error.
    explicit UdpSocket(const UdpEndpoint& own);
    ~UdpSocket();
    Q_DISABLE_COPY_MOVE(UdpSocket)

    quint16 Port() const;
    /// For a QSocketNotifier, on a thread that must not wait here.
    int Descriptor() const { return m_socket; }

    /// From any thread.
    Sent Send(QByteArrayView datagram, const UdpEndpoint& destination);
    /// The next datagram that has arrived, if any.
    std::optional<Datagram> Receive();

    /// Returns once a datagram waits, Wake was called since the last Wait, or the time is up.
    void Wait(std::chrono::milliseconds longest) { WaitForAny({{this}}, longest); }
    /// Waits for any of several sockets of one thread.
    static void WaitForAny(std::span<UdpSocket* const> sockets, std::chrono::milliseconds longest);
    /// From any thread.
    void Wake();

private:
    UdpSocket(int family, const UdpEndpoint& own);

    const int m_family;
    const int m_socket;
    const int m_wake;
    bool m_hasFailed = false;
    QByteArray m_buffer;
};

} // namespace Dravelin
