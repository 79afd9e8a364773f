#pragma once

#include "transport/udp/UdpSocket.h"

#include <QSocketNotifier>

#include <functional>

namespace Dravelin::Local {

/// A loopback UDP port of a relay, served on the thread that makes it.
class RelayPort {
public:
    using Receiver = std::function<void(const UdpSocket::Datagram&)>;

    /// 0 takes a free port. Throws std::system_error when the port is taken.
    RelayPort(quint16 port, Receiver receiver);

    int Port() const { return m_port; }
    void Send(QByteArrayView datagram, const UdpEndpoint& destination) { m_socket.Send(datagram, destination); }

private:
    UdpSocket m_socket;
    const int m_port;
    QSocketNotifier m_arrivals;
};

} // namespace Dravelin::Local
