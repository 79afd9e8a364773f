#include "localserver/voice/SharedRelay.h"

#include <QRandomGenerator>

namespace Dravelin::Local {
namespace {

using namespace std::chrono_literals;

constexpr int LargestPacket = 1400;
constexpr int MostFrames = 10;
constexpr auto KeepAlive = 2s;
/// Clocks that claim to be further apart than this are not believed.
constexpr auto LongestOffset = 15s;
constexpr size_t AnswersKept = 16;

QByteArray MakeKey() {
    std::array<quint32, SharedVoiceKey::Size / sizeof(quint32)> words;
    QRandomGenerator::system()->fillRange(words.data(), words.size());
    return {reinterpret_cast<const char*>(words.data()), sizeof words};
}

} // namespace

SharedRelay::SharedRelay(Room& room, const Listeners& listeners, const RelayFaults& faults)
    : m_room(room), m_listeners(listeners), m_faults(faults),
      m_port(0, faults, [this](const UdpSocket::Datagram& datagram) { Receive(datagram); }) {}

std::optional<SharedVoiceSession> SharedRelay::Grant(Peer& peer) {
    std::erase_if(m_sessions,
                  [&](const auto& entry) { return entry.second.peer == &peer || !IsCurrent(entry.second); });
    const Room::Ear ear = m_listeners.EarOf(peer);
    if (ear.id == Seats::None)
        return std::nullopt;
    // Whoever speaks from a seat next must have a higher session than whoever did before.
    m_simulated.remove(ear.id);
    const QByteArray key = MakeKey();
    m_sessions.emplace(++m_lastSession, Session{.peer = &peer, .ear = ear, .key = SharedVoiceKey(key)});
    return SharedVoiceSession{.version = 1,
                              .mode = "SharedPorts",
                              .roomEpoch = GuidText(m_epoch),
                              .sessionId = QString::number(m_lastSession),
                              .seat = ear.id,
                              .host = FrameServer::Address,
                              .port = m_port.Port(),
                              .key = key.toBase64(),
                              .headerBytes = SharedVoiceWire::HeaderBytes,
                              .maxPacketBytes = LargestPacket,
                              .codec = 1,
                              .frameDurationMs = 20,
                              .defaultFramesPerPacket = 2,
                              .minFramesPerPacket = 1,
                              .maxFramesPerPacket = MostFrames,
                              .payloadFormat = "zvoip-frame-v1",
                              .keepAliveSeconds = KeepAlive.count(),
                              .endpointTimeoutSeconds = int(m_faults.endpointTimeout.count()),
                              .canTransmit = Seats::IsSeat(ear.id),
                              .orderedSessionIds = true,
                              .voiceProtocolVersion = 2,
                              .maxPacketAgeMilliseconds = int(m_faults.oldestSpeech.count())};
}

bool SharedRelay::IsCurrent(const Session& session) const {
    return session.peer && m_listeners.EarOf(*session.peer) == session.ear;
}

bool SharedRelay::IsRegistered(const Session& session) const {
    return session.registration && Time::Steady() - session.registration->arrival < m_faults.endpointTimeout;
}

void SharedRelay::Receive(const UdpSocket::Datagram& datagram) {
    const std::optional<SharedVoiceHeader> header = SharedVoiceWire::TryRead(datagram.bytes);
    if (!header || header->RoomEpoch != m_epoch)
        return;
    const auto found = m_sessions.find(header->SessionId);
    if (found == m_sessions.end() || found->second.ear.id != header->Seat || !IsCurrent(found->second) ||
        !SharedVoiceWire::Authenticate(datagram.bytes, found->second.key))
        return;
    Session& session = found->second;
    const bool isFromRegistered = IsRegistered(session) && session.registration->endpoint == datagram.source;
    const QByteArrayView payload = datagram.bytes.sliced(SharedVoiceWire::HeaderBytes);
    if (header->Kind == SharedVoiceKind::Hello || (header->Kind == SharedVoiceKind::Ping && isFromRegistered)) {
        Answer(session, *header, datagram.source);
    } else if (header->Kind == SharedVoiceKind::Audio && isFromRegistered && header->Sequence > session.lastSpeech &&
               datagram.bytes.size() <= LargestPacket &&
               SharedVoiceWire::ValidatePayload(*header, payload, 1, MostFrames)) {
        session.lastSpeech = header->Sequence;
        if (const std::optional<Moment> origin = OriginOf(session, *header))
            PassOn(*header, payload, *origin);
    }
}

void SharedRelay::Answer(Session& session, SharedVoiceHeader control, const UdpEndpoint& source) {
    if (session.registration && control.Sequence <= session.registration->sequence)
        return;
    const Moment now = Time::Steady();
    session.registration = {source, control.Sequence, now};
    session.answered[control.Sequence] = now;
    if (session.answered.size() > AnswersKept)
        session.answered.erase(session.answered.begin());
    control.Kind = control.Kind == SharedVoiceKind::Hello ? SharedVoiceKind::HelloAck : SharedVoiceKind::Pong;
    m_port.Send(SharedVoiceWire::Encode(control, {}, session.key), source);
}

std::optional<SharedRelay::Moment> SharedRelay::OriginOf(const Session& speaker,
                                                         const SharedVoiceHeader& speech) const {
    const auto answer = speaker.answered.find(speech.TimeAnchorId);
    const std::chrono::microseconds offset(speech.RelativeMicroseconds);
    if (answer == speaker.answered.end() || offset > LongestOffset || offset < -LongestOffset)
        return std::nullopt;
    // The speaker counts from the arrival of that answer, so this is too early by its way.
    const Moment now = Time::Steady();
    const Moment origin = std::min(now, answer->second + offset);
    return now - origin < m_faults.oldestSpeech ? std::optional(origin) : std::nullopt;
}

void SharedRelay::PassOn(SharedVoiceHeader speech, QByteArrayView payload, Moment origin) {
    speech.Kind = SharedVoiceKind::RelayAudio;
    for (const auto& [id, listener] : m_sessions) {
        if (!IsRegistered(listener) || !IsCurrent(listener) || !m_room.IsHeard(speech.Seat, listener.ear))
            continue;
        speech.TimeAnchorId = listener.registration->sequence;
        speech.RelativeMicroseconds =
            std::chrono::floor<std::chrono::microseconds>(origin - listener.registration->arrival).count();
        m_port.Send(SharedVoiceWire::Encode(speech, payload, listener.key), listener.registration->endpoint);
    }
}

bool SharedRelay::HasListeners() const {
    return std::ranges::any_of(m_sessions, [this](const auto& entry) { return IsRegistered(entry.second); });
}

void SharedRelay::Speak(int seat, QByteArrayView payload, int frames) {
    SharedVoiceHeader& speech = m_simulated[seat];
    if (speech.SessionId == 0)
        speech = {.RoomEpoch = m_epoch, .SessionId = ++m_lastSession, .Seat = seat};
    ++speech.Sequence;
    speech.PayloadLength = quint16(payload.size());
    speech.FrameCount = quint16(frames);
    PassOn(speech, payload, Time::Steady());
}

} // namespace Dravelin::Local
