#include "localserver/voice/OlderRelay.h"

#include "voice/wire/ZVoipFrame.h"

#include <QtEndian>

#include <system_error>

namespace Dravelin::Local {
namespace {

constexpr int FirstPort = 20'000;
constexpr int LastPort = 32'000;
constexpr int Attempts = 200;
constexpr size_t MostRegistrations = 1000;

} // namespace

OlderRelay::OlderRelay(Room& room, const Listeners& listeners, const RelayFaults& faults)
    : m_room(room), m_listeners(listeners),
      m_receivers(Open(faults,
                       [this](int seat, const UdpSocket::Datagram& datagram) {
                           if (!ZVoipFrame::fromFrame(datagram.bytes).isEmpty() &&
                               qFromLittleEndian<quint16>(datagram.bytes.data()) == seat && m_listeners.Has({seat}))
                               PassOn(seat, datagram.bytes);
                       })),
      m_senders(Open(faults, [this](int seat, const UdpSocket::Datagram& datagram) { Register(seat, datagram); })) {}

template <class Receive>
OlderRelay::Ports OlderRelay::Open(const RelayFaults& faults, Receive receive) {
    for (int attempt = 0; attempt < Attempts; ++attempt) {
        const int first = QRandomGenerator::global()->bounded(FirstPort, LastPort);
        Ports ports;
        try {
            for (int seat = 0; seat < Seats::FirstFurther; ++seat)
                ports.push_back(std::make_unique<RelayPort>(
                    quint16(first + seat), faults,
                    [receive, seat](const UdpSocket::Datagram& datagram) { receive(seat, datagram); }));
            return ports;
        } catch (const std::system_error&) {
            continue;
        }
    }
    throw std::runtime_error("No ports are free for the older voice.");
}

void OlderRelay::Register(int speaker, const UdpSocket::Datagram& datagram) {
    const std::optional<Room::Ear> ear = EarOf(datagram.bytes);
    if (!ear)
        return;
    std::erase_if(m_registrations, [&](const Registration& other) {
        const bool isSame = other.endpoint == datagram.source || (other.ear == *ear && ear->id != Seats::None);
        return (other.speaker == speaker && isSame) || !IsCurrent(other.ear);
    });
    if (m_registrations.size() >= MostRegistrations)
        return;
    m_registrations.push_back({speaker, datagram.source, *ear});
    m_senders[size_t(speaker)]->Send(ZVoipFrame::Registered, datagram.source);
}

std::optional<Room::Ear> OlderRelay::EarOf(QByteArrayView registration) const {
    const QByteArrayList fields = registration.toByteArray().split(',');
    bool isNumber = false;
    const int id = fields.value(1).trimmed().toInt(&isNumber);
    if (!isNumber)
        return std::nullopt;
    if (fields.size() == 3 && fields[0] == "cn2")
        return m_listeners.Find(id, fields[2]);
    const Room::Ear ear{id};
    return fields.size() == 2 && fields[0] == "cnn" && IsCurrent(ear) ? std::optional(ear) : std::nullopt;
}

bool OlderRelay::IsCurrent(const Room::Ear& ear) const {
    return ear.id == Seats::None ? m_listeners.HasVisitingAdministrator() : m_listeners.Has(ear);
}

void OlderRelay::Speak(int seat, QByteArrayView payload, int) {
    PassOn(seat, payload);
}

void OlderRelay::PassOn(int speaker, QByteArrayView speech) {
    for (const Registration& each : m_registrations) {
        if (each.speaker == speaker && IsCurrent(each.ear) && m_room.IsHeard(speaker, each.ear))
            m_senders[size_t(speaker)]->Send(speech, each.endpoint);
    }
}

} // namespace Dravelin::Local
