#include "localserver/voice/RelayPort.h"

#include "core/Log.h"
#include "localserver/rooms/FrameServer.h"

namespace Dravelin::Local {

RelayPort::RelayPort(quint16 port, Receiver receiver)
    : m_socket(UdpEndpoint{QHostAddress(FrameServer::Address), port}), m_port(m_socket.Port()),
      m_arrivals(m_socket.Descriptor(), QSocketNotifier::Read) {
    QObject::connect(&m_arrivals, &QSocketNotifier::activated, [this, receiver = std::move(receiver)] {
        while (const auto datagram = m_socket.Receive())
            RunGuarded("Voice relay", [&] { receiver(*datagram); });
    });
}

} // namespace Dravelin::Local
