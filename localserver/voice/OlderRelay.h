#pragma once

#include "localserver/voice/Listeners.h"
#include "localserver/voice/RelayPort.h"
#include "localserver/voice/VoiceRelay.h"

namespace Dravelin::Local {

/// The voice relay of a room on the older voice. Every seat has two ports: one where its member speaks, and one where
/// the others register to hear that.
class OlderRelay : public VoiceRelay {
public:
    /// Throws std::runtime_error when there are not enough free ports in a row.
    OlderRelay(Room& room, const Listeners& listeners, const RelayFaults& faults);

    /// Those of seat 0; the other seats follow.
    int ReceiverPort() const { return m_receivers.front()->Port(); }
    int SenderPort() const { return m_senders.front()->Port(); }
    bool HasListeners() const override { return !m_registrations.empty(); }
    void Speak(int seat, QByteArrayView payload, int frames) override;

private:
    using Ports = std::vector<std::unique_ptr<RelayPort>>;

    struct Registration {
        int speaker;
        UdpEndpoint endpoint;
        /// Without an id for an administrator who only looks in.
        Room::Ear ear;
    };

    template <class Receive>
    Ports Open(const RelayFaults& faults, Receive receive);
    void Register(int speaker, const UdpSocket::Datagram& datagram);
    std::optional<Room::Ear> EarOf(QByteArrayView registration) const;
    bool IsCurrent(const Room::Ear& ear) const;
    void PassOn(int speaker, QByteArrayView speech);

    Room& m_room;
    const Listeners& m_listeners;
    std::vector<Registration> m_registrations;
    const Ports m_receivers;
    const Ports m_senders;
};

} // namespace Dravelin::Local
