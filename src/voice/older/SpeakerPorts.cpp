#include "voice/older/SpeakerPorts.h"

#include "core/Log.h"
#include "core/Time.h"
#include "voice/wire/ZVoipFrame.h"

#include <vector>

namespace Dravelin {
namespace {

using namespace std::chrono_literals;

constexpr std::chrono::milliseconds LongestPause = 100ms;
/// Then it is another speaker's turn.
constexpr int MostReceivedInARow = 32;
constexpr int LargestPort = 65'535;

} // namespace

SpeakerPorts::SpeakerPorts(const QHostAddress& relay, int firstPort, Registration registration, Deliver deliver)
    : m_relay(relay), m_firstPort(firstPort), m_registration(std::move(registration)), m_deliver(std::move(deliver)),
      m_own(relay), m_thread(&SpeakerPorts::Run, this) {}

SpeakerPorts::~SpeakerPorts() {
    m_isStopping = true;
    m_own.Wake();
    m_thread.join();
}

bool SpeakerPorts::Open(int speaker) {
    if (m_firstPort < 1 || speaker < 0 || speaker > LargestPort - m_firstPort)
        return false;
    std::lock_guard lock(m_gate);
    m_speakers[speaker] = {.opening = ++m_openings, .lastSign = Time::Steady()};
    m_own.Wake();
    return true;
}

void SpeakerPorts::Close(int speaker) {
    std::lock_guard lock(m_gate);
    m_speakers.erase(speaker);
    m_own.Wake();
}

bool SpeakerPorts::IsOpen(int speaker) const {
    std::lock_guard lock(m_gate);
    return m_speakers.contains(speaker);
}

bool SpeakerPorts::AreRegistered() const {
    std::lock_guard lock(m_gate);
    return std::ranges::all_of(m_speakers, [](const auto& entry) { return entry.second.isRegistered; });
}

bool SpeakerPorts::IsSilent(Moment longestWait) const {
    std::lock_guard lock(m_gate);
    const Moment latest = Time::Steady() - longestWait;
    const auto isRegistered = [](const auto& entry) { return entry.second.isRegistered; };
    const auto isOverdue = [&](const auto& entry) { return entry.second.lastSign < latest; };
    return std::ranges::none_of(m_speakers, isRegistered) && std::ranges::any_of(m_speakers, isOverdue);
}

SpeakerPorts::Moment SpeakerPorts::LongestSilence() const {
    std::lock_guard lock(m_gate);
    const Moment now = Time::Steady();
    Moment longest{};
    for (const auto& [seat, speaker] : m_speakers)
        longest = std::max(longest, now - speaker.lastSign);
    return longest;
}

void SpeakerPorts::Run() {
    while (!m_isStopping) {
        FollowOpenings();
        // Whatever arrives on it is thrown away.
        for (int left = MostReceivedInARow; left > 0 && m_own.Receive(); --left) {
        }
        std::vector<UdpSocket*> sockets{&m_own};
        Moment pause = LongestPause;
        for (const auto& [speaker, port] : m_ports) {
            const Moment now = Time::Steady();
            Receive(speaker, *port, now);
            pause = std::min(pause, Register(*port, now));
            sockets.push_back(&port->socket);
        }
        UdpSocket::WaitForAny(sockets, std::chrono::ceil<std::chrono::milliseconds>(pause));
    }
}

void SpeakerPorts::FollowOpenings() {
    std::map<int, int> openings;
    {
        std::lock_guard lock(m_gate);
        for (const auto& [seat, speaker] : m_speakers)
            openings[seat] = speaker.opening;
    }
    std::erase_if(m_ports, [&](const auto& entry) {
        const auto wanted = openings.find(entry.first);
        return wanted == openings.end() || wanted->second != entry.second->opening;
    });
    for (const auto& [speaker, opening] : openings) {
        if (m_ports.contains(speaker))
            continue;
        try {
            auto port = std::make_unique<Port>(UdpEndpoint{m_relay, quint16(m_firstPort + speaker)});
            port->opening = opening;
            port->lastAllowance = Time::Steady();
            m_ports[speaker] = std::move(port);
        } catch (const std::system_error& error) {
            if (!m_hasFailed.exchange(true))
                Log::Warning("Voice", error.what());
        }
    }
}

SpeakerPorts::Moment SpeakerPorts::Register(Port& port, Moment now) const {
    if (m_registration.attempts && (port.isRegistered || port.attempts == *m_registration.attempts))
        return LongestPause;
    if (now >= port.nextAttempt) {
        port.socket.Send(m_registration.text, port.relay);
        port.nextAttempt = now + m_registration.interval;
        ++port.attempts;
    }
    return port.nextAttempt - now;
}

void SpeakerPorts::Receive(int speaker, Port& port, Moment now) {
    for (int left = MostReceivedInARow; left > 0 && !m_isStopping; --left) {
        const std::optional<UdpSocket::Datagram> datagram = port.socket.Receive();
        if (!datagram)
            return;
        if (!(datagram->source == port.relay))
            continue;
        if (datagram->bytes == ZVoipFrame::Registered)
            ReceiveAnswer(speaker, port, now);
        else if ((port.isRegistered || m_registration.attempts) && IsAllowed(port, datagram->bytes, now))
            m_deliver(speaker, datagram->bytes);
    }
}

void SpeakerPorts::ReceiveAnswer(int speaker, Port& port, Moment now) {
    port.isRegistered = true;
    std::lock_guard lock(m_gate);
    const auto found = m_speakers.find(speaker);
    if (found == m_speakers.end() || found->second.opening != port.opening)
        return;
    found->second.isRegistered = true;
    found->second.lastSign = now;
}

bool SpeakerPorts::IsAllowed(Port& port, QByteArrayView datagram, Moment now) {
    const std::chrono::duration<double> elapsed = now - std::exchange(port.lastAllowance, now);
    port.allowance = std::min<double>(port.allowance + elapsed.count() * MostPacketsPerSecond, MostPacketsAtOnce);
    const int packets = std::max(ZVoipFrame::CountOf(datagram), 1);
    if (packets > port.allowance)
        return false;
    port.allowance -= packets;
    return true;
}

} // namespace Dravelin
