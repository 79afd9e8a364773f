#include "localserver/voice/RelayPort.h"

#include "core/Log.h"
#include "localserver/rooms/FrameServer.h"

namespace Dravelin::Local {

RelayPort::RelayPort(quint16 port, const RelayFaults& faults, Receiver receiver)
    : m_faults(faults), m_socket(UdpEndpoint{QHostAddress(FrameServer::Address), port}), m_port(m_socket.Port()),
      m_arrivals(m_socket.Descriptor(), QSocketNotifier::Read) {
    QObject::connect(&m_arrivals, &QSocketNotifier::activated, [this, receiver = std::move(receiver)] {
        while (const auto datagram = m_socket.Receive()) {
            if (!m_faults.isSilent)
                RunGuarded("Voice relay", [&] { receiver(*datagram); });
        }
    });
}

void RelayPort::Send(QByteArrayView datagram, const UdpEndpoint& destination) {
    if (m_faults.isSilent || Chance(m_faults.loss))
        return;
    if (!m_overtaken && Chance(m_faults.reordering)) {
        m_overtaken = {datagram.toByteArray(), destination};
        return;
    }
    Deliver(datagram, destination);
    if (Chance(m_faults.duplicates))
        Deliver(datagram, destination);
    if (const auto overtaken = std::exchange(m_overtaken, {}))
        Deliver(overtaken->datagram, overtaken->destination);
}

void RelayPort::Deliver(QByteArrayView datagram, const UdpEndpoint& destination) {
    if (m_faults.delaySeconds <= 0) {
        m_socket.Send(datagram, destination);
        return;
    }
    m_delayed.push_back({datagram.toByteArray(), destination, Time::Real() + m_faults.delaySeconds});
    if (!m_nextDelayed.IsRunning())
        m_nextDelayed.Start(m_faults.delaySeconds, [this] { DeliverDue(); });
}

void RelayPort::DeliverDue() {
    const double now = Time::Real();
    for (; !m_delayed.empty() && m_delayed.front().due <= now; m_delayed.pop_front())
        m_socket.Send(m_delayed.front().datagram, m_delayed.front().destination);
    if (!m_delayed.empty())
        m_nextDelayed.Start(m_delayed.front().due - now, [this] { DeliverDue(); });
}

} // namespace Dravelin::Local
