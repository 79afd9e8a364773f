#pragma once

#include "core/Time.h"
#include "transport/udp/UdpSocket.h"

#include <QRandomGenerator>
#include <QSocketNotifier>

#include <chrono>
#include <deque>
#include <functional>

namespace Dravelin::Local {

/// What may befall the datagrams that a relay sends, so that a test can have it happen.
struct RelayFaults {
    /// Of so many datagrams in one: lost; sent twice; sent only after the next one.
    double loss = 0;
    double duplicates = 0;
    double reordering = 0;
    double delaySeconds = 0;
    /// It neither hears nor says anything.
    bool isSilent = false;
    /// Speech of this age is dropped, by the relay and by the listeners.
    std::chrono::milliseconds oldestSpeech{1000};
    /// Relay and client forget each other after such a silence.
    std::chrono::seconds endpointTimeout{10};
};

/// A loopback UDP port of a relay, served on the thread that makes it.
class RelayPort {
public:
    using Receiver = std::function<void(const UdpSocket::Datagram&)>;

    /// 0 takes a free port. Throws std::system_error when the port is taken. The faults are read at every datagram.
    RelayPort(quint16 port, const RelayFaults& faults, Receiver receiver);

    int Port() const { return m_port; }
    void Send(QByteArrayView datagram, const UdpEndpoint& destination);

private:
    struct Waiting {
        QByteArray datagram;
        UdpEndpoint destination;
        double due = 0;
    };

    bool Chance(double probability) { return probability > 0 && m_random.generateDouble() < probability; }
    void Deliver(QByteArrayView datagram, const UdpEndpoint& destination);
    void DeliverDue();

    const RelayFaults& m_faults;
    QRandomGenerator m_random{1};
    UdpSocket m_socket;
    const int m_port;
    QSocketNotifier m_arrivals;
    std::optional<Waiting> m_overtaken;
    std::deque<Waiting> m_delayed;
    Timer m_nextDelayed;
};

} // namespace Dravelin::Local
