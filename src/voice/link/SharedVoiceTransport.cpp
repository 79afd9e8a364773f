#include "voice/link/SharedVoiceTransport.h"

#include "core/Log.h"
#include "core/Time.h"

namespace Dravelin {
namespace {

using namespace std::chrono_literals;
using std::chrono::microseconds;
using std::chrono::milliseconds;
using std::chrono::nanoseconds;

constexpr nanoseconds HelloInterval = 1s;
constexpr nanoseconds LongestKeepAlive = 2s;
/// So many Hellos or Pings in a row without an answer, and the relay counts as silent.
constexpr int MostUnanswered = 8;
constexpr nanoseconds LongestReorderHold = 20ms;
constexpr microseconds AnchorLifetime = 15s;
constexpr size_t AnchorCapacity = 16;
constexpr int MostDeliveredAtOnce = 512;
/// A flood must not keep the thread from sending.
constexpr int MostReceivedInARow = 64;

/// In the order of SharedVoiceTransportState.
constexpr const char* StateNames[] = {"created", "registering", "registered", "registering again", "failed", "ended"};

constexpr milliseconds LongestPause = 100ms;
constexpr milliseconds PauseWithoutPermission = 5ms;
constexpr milliseconds PauseOfBusySocket = 1ms;

/// When speech was spoken at the earliest: the time from the anchor, less what the clocks may differ by.
std::optional<nanoseconds> ResolveEarliest(nanoseconds anchor, qint64 relativeMicroseconds, nanoseconds now) {
    const microseconds relative(relativeMicroseconds);
    if (relative < -AnchorLifetime || relative > AnchorLifetime || now - anchor > AnchorLifetime)
        return std::nullopt;
    const nanoseconds margin = nanoseconds(std::abs(relativeMicroseconds)) + 1ms;
    const nanoseconds earliest = anchor + relative - margin;
    return earliest <= now ? std::optional(earliest) : std::nullopt;
}

SharedVoiceSession::Access AccessTo(const SharedVoiceSession& session, const QHostAddress& expectedServerAddress) {
    if (const auto access = session.TryValidate(expectedServerAddress))
        return *access;
    throw std::invalid_argument("Invalid shared voice session descriptor.");
}

} // namespace

SharedVoiceTransport::SharedVoiceTransport(const SharedVoiceSession& session, const QHostAddress& expectedServerAddress,
                                           std::function<bool()> capturePermission)
    : SharedVoiceTransport(session, AccessTo(session, expectedServerAddress), std::move(capturePermission)) {}

SharedVoiceTransport::SharedVoiceTransport(const SharedVoiceSession& session, SharedVoiceSession::Access access,
                                           std::function<bool()> capturePermission)
    : RoomEpoch(access.epoch), SessionId(access.identity), Seat(session.seat), m_relay(access.relay),
      m_capturePermission(std::move(capturePermission)), m_canTransmit(session.canTransmit),
      m_largestPacket(session.maxPacketBytes), m_fewestFrames(session.minFramesPerPacket),
      m_mostFrames(session.maxFramesPerPacket), m_packetAge(milliseconds(session.maxPacketAgeMilliseconds)),
      m_reorderHold(std::min(LongestReorderHold, m_packetAge / 2)),
      m_keepAlive(std::min<nanoseconds>(LongestKeepAlive, std::chrono::seconds(session.keepAliveSeconds))),
      m_endpointTimeout(std::chrono::seconds(session.endpointTimeoutSeconds)), m_key(access.secret) {
    for (Outgoing& outgoing : m_outgoing)
        outgoing.payload.reserve(size_t(m_largestPacket));
}

SharedVoiceTransport::~SharedVoiceTransport() {
    Stop();
    if (m_thread.joinable())
        m_thread.join();
}

void SharedVoiceTransport::Start() {
    std::lock_guard lock(m_gate);
    if (m_state != SharedVoiceTransportState::Created)
        throw std::logic_error("Shared voice transport has already started or stopped.");
    try {
        m_socket = std::make_unique<UdpSocket>(m_relay.address);
        m_nextControl = Time::Steady();
        // Whoever starts it logs that.
        m_state = SharedVoiceTransportState::Registering;
        m_isComplete = false;
        m_thread = std::thread(&SharedVoiceTransport::Run, this);
    } catch (const std::system_error&) {
        m_isComplete = true;
        Fail("udp-start-failed");
        throw;
    }
}

void SharedVoiceTransport::Stop() {
    std::lock_guard lock(m_gate);
    End(SharedVoiceTransportState::Stopped);
}

bool SharedVoiceTransport::TrySendAudio(QByteArrayView payload, int frameCount, nanoseconds created) {
    const SharedVoiceHeader header{.Kind = SharedVoiceKind::Audio,
                                   .Seat = Seat,
                                   .PayloadLength = quint16(payload.size()),
                                   .FrameCount = quint16(frameCount)};
    if (!m_canTransmit || payload.size() > m_largestPacket - SharedVoiceWire::HeaderBytes ||
        !SharedVoiceWire::ValidatePayload(header, payload, m_fewestFrames, m_mostFrames) ||
        (m_capturePermission && !m_capturePermission()))
        return false;

    std::lock_guard lock(m_gate);
    const Moment now = Time::Steady();
    if (!IsRegistered() || created > now || now - created >= m_packetAge)
        return false;
    if (m_waiting == SendDepth) {
        RemoveOldestOutgoing();
        ++m_counters.SendDrops;
    }
    Outgoing& outgoing = m_outgoing[m_waiting++];
    outgoing.payload.assign(payload.begin(), payload.end());
    outgoing.frames = frameCount;
    outgoing.created = created;
    m_socket->Wake();
    return true;
}

void SharedVoiceTransport::InvalidateOutgoingAudio() {
    std::lock_guard lock(m_gate);
    DropOutgoing();
}

void SharedVoiceTransport::FenceCaptureSending() {
    std::lock_guard lock(m_gate);
}

void SharedVoiceTransport::RequestRegistration() {
    std::lock_guard lock(m_gate);
    if (!m_socket || HasEnded())
        return;
    BeginRegistration(Time::Steady());
    m_socket->Wake();
}

int SharedVoiceTransport::DrainReceived(int maximum,
                                        const std::function<void(const SharedVoiceReceivedFrame&)>& consumer) {
    int delivered = 0;
    std::unique_lock lock(m_gate);
    for (int left = std::min(maximum, MostDeliveredAtOnce); left > 0; --left) {
        Speaker* speaker = IsRegistered() ? NextToDeliver(Time::Steady()) : nullptr;
        if (!speaker)
            break;
        const SharedVoiceReceivedFrame frame = TakeFirst(*speaker);
        speaker->played = frame.Sequence;

        lock.unlock();
        bool isTaken = false;
        RunGuarded("Voice", [&] {
            consumer(frame);
            isTaken = true;
        });
        lock.lock();
        ++(isTaken ? m_counters.DeliveredAudio : m_counters.ReceiveDrops);
        delivered += isTaken;
    }
    return delivered;
}

SharedVoiceTransportSnapshot SharedVoiceTransport::Snapshot() const {
    std::lock_guard lock(m_gate);
    SharedVoiceTransportSnapshot snapshot = m_counters;
    snapshot.PendingSendPackets = int(m_waiting);
    for (const auto& [seat, speaker] : m_speakers)
        snapshot.PendingReceivePackets += int(speaker.pending.size());
    snapshot.PendingReceiveBytes = int(m_receivedBytes);
    snapshot.SpeakerStates = int(m_speakers.size());
    return snapshot;
}

void SharedVoiceTransport::Run() {
    const char* failure = "";
    try {
        for (;;) {
            failure = "udp-receive-failed";
            ReceiveWaiting();
            failure = "udp-send-failed";
            std::unique_lock lock(m_gate);
            if (HasEnded())
                break;
            const milliseconds pause = SendDue();
            lock.unlock();
            m_socket->Wait(pause);
        }
    } catch (...) {
        std::lock_guard lock(m_gate);
        Fail(failure);
    }
    {
        std::lock_guard lock(m_gate);
        m_socket.reset();
        m_key.reset();
    }
    m_isComplete = true;
}

void SharedVoiceTransport::ReceiveWaiting() {
    for (int left = MostReceivedInARow; left > 0; --left) {
        const std::optional<UdpSocket::Datagram> datagram = m_socket->Receive();
        if (!datagram)
            return;
        const std::optional<SharedVoiceHeader> header = SharedVoiceWire::TryRead(datagram->bytes);
        const bool isGenuine = IsGenuine(*datagram, header);

        std::lock_guard lock(m_gate);
        const Moment now = Time::Steady();
        ++m_counters.ReceivedDatagrams;
        if (isGenuine && header->IsAudio() && IsRegistered() && header->Seat != Seat && header->SessionId != SessionId)
            ReceiveAudio(*header, datagram->bytes.sliced(SharedVoiceWire::HeaderBytes), now);
        else if (!isGenuine || header->IsAudio() || !AcceptAcknowledgement(*header, now))
            ++m_counters.RejectedPackets;
    }
}

bool SharedVoiceTransport::IsGenuine(const UdpSocket::Datagram& datagram,
                                     const std::optional<SharedVoiceHeader>& header) const {
    return header && datagram.source == m_relay && datagram.bytes.size() <= m_largestPacket &&
           header->RoomEpoch == RoomEpoch &&
           (header->Kind == SharedVoiceKind::HelloAck || header->Kind == SharedVoiceKind::RelayAudio ||
            header->Kind == SharedVoiceKind::Pong) &&
           SharedVoiceWire::Authenticate(datagram.bytes, *m_key) &&
           SharedVoiceWire::ValidatePayload(*header, datagram.bytes.sliced(SharedVoiceWire::HeaderBytes),
                                            m_fewestFrames, m_mostFrames);
}

void SharedVoiceTransport::SetState(SharedVoiceTransportState state) {
    if (m_state.exchange(state) == state)
        return;
    const QString counters = HasEnded() ? ' ' + WriteRecord(m_counters) : QString();
    Log::Info("Voice", QString("Session %1: %2%3").arg(SessionId).arg(StateNames[int(state)], counters));
}

milliseconds SharedVoiceTransport::SendDue() {
    const Moment now = Time::Steady();
    const bool isSilent = m_unanswered >= MostUnanswered && now >= m_nextControl;
    if (IsRegistered() && (isSilent || now - m_lastConfirmed >= m_endpointTimeout))
        BeginRegistration(now);
    if (isSilent) {
        SetState(SharedVoiceTransportState::Reconnecting);
        m_failureCode = RegistrationTimeout;
    }
    if (now >= m_nextControl)
        SendControl(now);
    while (m_waiting > 0)
        if (const std::optional<milliseconds> pause = SendOldestAudio(now))
            return *pause;
    return std::clamp(std::chrono::ceil<milliseconds>(m_nextControl - now), PauseOfBusySocket, LongestPause);
}

void SharedVoiceTransport::SendControl(Moment now) {
    const SharedVoiceKind kind = IsRegistered() ? SharedVoiceKind::Ping : SharedVoiceKind::Hello;
    const UdpSocket::Sent sent = Send({.Kind = kind}, {});
    if (sent == UdpSocket::Sent::Busy)
        return;
    m_nextControl = now + (IsRegistered() ? m_keepAlive : HelloInterval);
    ++m_unanswered;
    if (sent == UdpSocket::Sent::Failed)
        return;
    ++m_counters.SentControl;
    if (m_controls.size() == AnchorCapacity)
        m_controls.erase(m_controls.begin());
    m_controls.push_back({kind, m_sequence, now});
}

std::optional<milliseconds> SharedVoiceTransport::SendOldestAudio(Moment now) {
    const Outgoing& audio = m_outgoing.front();
    const auto anchor = std::find_if(m_controls.rbegin(), m_controls.rend(), [&](const Control& control) {
        return control.acknowledged && *control.acknowledged <= audio.created &&
               audio.created - control.sent < AnchorLifetime;
    });
    UdpSocket::Sent sent = UdpSocket::Sent::Failed;
    if (now - audio.created < m_packetAge && anchor != m_controls.rend()) {
        if (m_capturePermission && !m_capturePermission())
            return PauseWithoutPermission;
        const auto sinceAnchor = std::chrono::floor<microseconds>(audio.created - *anchor->acknowledged);
        sent = Send({.Kind = SharedVoiceKind::Audio,
                     .FrameCount = quint16(audio.frames),
                     .TimeAnchorId = anchor->sequence,
                     .RelativeMicroseconds = sinceAnchor.count()},
                    audio.payload);
    }
    if (sent == UdpSocket::Sent::Busy)
        return PauseOfBusySocket;
    ++(sent == UdpSocket::Sent::Whole ? m_counters.SentAudio : m_counters.SendDrops);
    RemoveOldestOutgoing();
    return std::nullopt;
}

UdpSocket::Sent SharedVoiceTransport::Send(SharedVoiceHeader header, QByteArrayView payload) {
    header.RoomEpoch = RoomEpoch;
    header.SessionId = SessionId;
    header.Seat = Seat;
    header.Sequence = m_sequence + 1;
    header.PayloadLength = quint16(payload.size());
    const UdpSocket::Sent sent = m_socket->Send(SharedVoiceWire::Encode(header, payload, *m_key), m_relay);
    if (sent == UdpSocket::Sent::Whole) {
        ++m_sequence;
    } else if (sent == UdpSocket::Sent::Failed) {
        ++m_counters.SendErrors;
        if (!*m_failureCode)
            m_failureCode = "udp-send-retry";
    }
    return sent;
}

void SharedVoiceTransport::RemoveOldestOutgoing() {
    std::ranges::rotate(m_outgoing, m_outgoing.begin() + 1);
    --m_waiting;
}

void SharedVoiceTransport::DropOutgoing() {
    m_counters.SendDrops += std::exchange(m_waiting, 0);
}

void SharedVoiceTransport::BeginRegistration(Moment now) {
    SetState(SharedVoiceTransportState::Reconnecting);
    m_controls.clear();
    m_nextControl = now;
    DropOutgoing();
}

bool SharedVoiceTransport::AcceptAcknowledgement(const SharedVoiceHeader& header, Moment now) {
    const auto control = std::ranges::find(m_controls, header.Sequence, &Control::sequence);
    if (header.SessionId != SessionId || header.Seat != Seat || control == m_controls.end() || control->acknowledged ||
        (control->kind == SharedVoiceKind::Hello) != (header.Kind == SharedVoiceKind::HelloAck))
        return false;
    const Moment roundTrip = now - control->sent;
    const bool isInTime = roundTrip < m_packetAge;
    if (isInTime && !IsRegistered())
        m_nextControl = now + m_keepAlive;
    // All speech is dated by what was answered last, and seems too old if that was held up. One more Ping mends that.
    if (roundTrip - std::exchange(m_roundTrip, roundTrip) >= m_packetAge / 4)
        m_nextControl = now;
    if (!isInTime)
        return false;
    m_unanswered = 0;
    control->acknowledged = m_lastConfirmed = now;
    SetState(SharedVoiceTransportState::Ready);
    m_failureCode = "";
    return true;
}

void SharedVoiceTransport::ReceiveAudio(const SharedVoiceHeader& header, QByteArrayView payload, Moment now) {
    const auto anchor = std::ranges::find(m_controls, header.TimeAnchorId, &Control::sequence);
    const std::optional<Moment> origin =
        anchor != m_controls.end() ? ResolveEarliest(anchor->sent, header.RelativeMicroseconds, now) : std::nullopt;
    if (!origin || now - *origin >= m_packetAge) {
        ++m_counters.ReceiveDrops;
        return;
    }
    if (m_speakers.size() == SpeakerLimit && !m_speakers.contains(header.Seat))
        return Fail("session-renewal-required");

    Speaker& speaker = m_speakers[header.Seat];
    if (header.SessionId > speaker.session) {
        while (!speaker.pending.empty())
            DropFirst(speaker);
        speaker = {.session = header.SessionId};
    }
    if (header.SessionId < speaker.session || header.Sequence <= speaker.played || !speaker.Accept(header.Sequence)) {
        ++m_counters.ReplayDrops;
        return;
    }
    if (speaker.pending.size() == ReceiveDepthPerSpeaker)
        DropFirst(speaker);
    while (m_receivedBytes + payload.size() > ReceiveByteLimit) {
        const auto arrivalOfFirst = [](const auto& entry) {
            return entry.second.pending.empty() ? Moment::max() : entry.second.pending.front().ArrivalTimestamp;
        };
        DropFirst(std::ranges::min_element(m_speakers, {}, arrivalOfFirst)->second);
    }
    // Wakes the frames, which take it.
    if (m_receivedBytes == 0)
        MainThread::Post({});
    const auto place =
        std::ranges::upper_bound(speaker.pending, header.Sequence, {}, &SharedVoiceReceivedFrame::Sequence);
    speaker.pending.insert(
        place, {payload.toByteArray(), RoomEpoch, header.Seat, header.SessionId, header.Sequence, now, *origin});
    m_receivedBytes += payload.size();
    ++m_counters.AcceptedAudio;
}

bool SharedVoiceTransport::Speaker::Accept(quint64 sequence) {
    constexpr quint64 WindowSize = 64;
    if (sequence > highest) {
        const quint64 step = sequence - std::exchange(highest, sequence);
        window = step < WindowSize ? window << step | 1 : 1;
        return true;
    }
    const quint64 behind = highest - sequence;
    if (behind >= WindowSize || (window >> behind & 1) != 0)
        return false;
    window |= quint64(1) << behind;
    return true;
}

/// A frame that came alone is held back for a moment, in case an earlier one is still on its way.
SharedVoiceTransport::Speaker* SharedVoiceTransport::NextToDeliver(Moment now) {
    Speaker* next = nullptr;
    for (auto& [seat, speaker] : m_speakers) {
        while (!speaker.pending.empty() && now - speaker.pending.front().OriginTimestamp >= m_packetAge)
            DropFirst(speaker);
        if (speaker.pending.empty())
            continue;
        const SharedVoiceReceivedFrame& first = speaker.pending.front();
        const bool isHeldBack = speaker.pending.size() < ReceiveDepthPerSpeaker &&
                                now - first.ArrivalTimestamp < m_reorderHold &&
                                m_packetAge - (now - first.OriginTimestamp) > m_reorderHold;
        if (!isHeldBack && (!next || first.ArrivalTimestamp < next->pending.front().ArrivalTimestamp))
            next = &speaker;
    }
    return next;
}

SharedVoiceReceivedFrame SharedVoiceTransport::TakeFirst(Speaker& speaker) {
    SharedVoiceReceivedFrame first = std::move(speaker.pending.front());
    speaker.pending.erase(speaker.pending.begin());
    m_receivedBytes -= first.Payload.size();
    return first;
}

void SharedVoiceTransport::DropFirst(Speaker& speaker) {
    TakeFirst(speaker);
    ++m_counters.ReceiveDrops;
}

bool SharedVoiceTransport::HasEnded() const {
    const SharedVoiceTransportState state = m_state;
    return state == SharedVoiceTransportState::Stopped || state == SharedVoiceTransportState::Faulted;
}

void SharedVoiceTransport::End(SharedVoiceTransportState state) {
    if (HasEnded())
        return;
    DropOutgoing();
    SetState(state);
    m_controls.clear();
    m_speakers.clear();
    m_receivedBytes = 0;
    if (m_socket)
        m_socket->Wake();
}

void SharedVoiceTransport::Fail(const char* code) {
    m_failureCode = code;
    End(SharedVoiceTransportState::Faulted);
}

} // namespace Dravelin
