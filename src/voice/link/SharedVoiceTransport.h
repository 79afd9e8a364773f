#pragma once

#include "voice/wire/SharedVoiceSession.h"

#include <functional>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

namespace Dravelin {

enum class SharedVoiceTransportState { Created, Registering, Ready, Reconnecting, Faulted, Stopped };

/// Another member's speech as it came from the relay. Times are those of Time::Steady().
struct SharedVoiceReceivedFrame {
    /// Has passed SharedVoiceWire::ValidatePayload.
    QByteArray Payload;
    QUuid RoomEpoch;
    int SpeakerSeat = 0;
    quint64 SourceSessionId = 0;
    quint64 Sequence = 0;
    std::chrono::nanoseconds ArrivalTimestamp{};
    /// The earliest moment at which it may have been spoken.
    std::chrono::nanoseconds OriginTimestamp{};
};

struct SharedVoiceTransportSnapshot {
    quint64 ReceivedDatagrams = 0;
    quint64 AcceptedAudio = 0;
    quint64 DeliveredAudio = 0;
    quint64 SentAudio = 0;
    quint64 SentControl = 0;
    /// Not from the relay, not for this session, or out of turn.
    quint64 RejectedPackets = 0;
    quint64 ReplayDrops = 0;
    /// Speech that was not sent, or not heard, for its age or for want of room.
    quint64 SendDrops = 0;
    quint64 ReceiveDrops = 0;
    quint64 SendErrors = 0;
    // What waits at that moment. The log tells of ended sessions, where nothing does.
    int PendingSendPackets = 0;
    int PendingReceivePackets = 0;
    int PendingReceiveBytes = 0;
    /// How many have spoken in this session.
    int SpeakerStates = 0;

    RECORD(ReceivedDatagrams, AcceptedAudio, DeliveredAudio, SentAudio, SentControl, RejectedPackets, ReplayDrops,
           SendDrops, ReceiveDrops, SendErrors)
};

/// The client's end of one voice session on the room server's relay, on a thread of its own: it registers, keeps the
/// registration alive, sends the player's speech and files that of the others until somebody takes it. It lives for one
/// session. All that could grow is bounded, and speech that is too old is neither sent nor given out.
///
/// Any thread may call any operation. A datagram leaves under the same lock that Stop, InvalidateOutgoingAudio and
/// FenceCaptureSending take, so nothing they forbid leaves once they have returned.
class SharedVoiceTransport {
public:
    static constexpr size_t SendDepth = 3;
    static constexpr size_t ReceiveDepthPerSpeaker = 3;
    static constexpr qsizetype ReceiveByteLimit = 262'144;
    static constexpr size_t SpeakerLimit = 128;
    /// The failure of a relay that has not answered for some seconds. The transport goes on trying.
    static constexpr const char* RegistrationTimeout = "registration-timeout";

    /// `capturePermission` is asked right before speech leaves, under the lock: it must neither wait nor call back.
    /// Throws std::invalid_argument for a session that is not valid for that server.
    SharedVoiceTransport(const SharedVoiceSession& session, const QHostAddress& expectedServerAddress,
                         std::function<bool()> capturePermission = {});
    /// Waits for the thread, which a stopped transport has ended once IsComplete().
    ~SharedVoiceTransport();

    /// Once. Throws std::system_error, and is Faulted then, if there is no socket to be had.
    void Start();
    void Stop();
    bool IsComplete() const { return m_isComplete; }

    /// Takes a copy of an audio payload whose last frame was recorded at `created`. Does not allocate.
    bool TrySendAudio(QByteArrayView payload, int frameCount, std::chrono::nanoseconds created);
    /// Forgets what waits to be sent.
    void InvalidateOutgoingAudio();
    /// Returns once speech that was being queued or sent meanwhile is queued or sent.
    void FenceCaptureSending();
    /// Registers anew at once.
    void RequestRegistration();

    /// Hands out received speech, oldest arrival first and each speaker's in order. Returns how much.
    int DrainReceived(int maximum, const std::function<void(const SharedVoiceReceivedFrame&)>& consumer);

    SharedVoiceTransportState State() const { return m_state; }
    bool IsRegistered() const { return m_state == SharedVoiceTransportState::Ready; }
    /// Empty while all is well.
    const char* FailureCode() const { return m_failureCode; }
    SharedVoiceTransportSnapshot Snapshot() const;

    const QUuid RoomEpoch;
    const quint64 SessionId;
    const int Seat;

private:
    using Moment = std::chrono::nanoseconds;

    struct Outgoing {
        std::vector<char> payload;
        int frames = 0;
        Moment created{};
    };

    /// A Hello or Ping. Speech is dated by them, since client and relay share no clock.
    struct Control {
        SharedVoiceKind kind;
        quint64 sequence = 0;
        Moment sent{};
        std::optional<Moment> acknowledged;
    };

    struct Speaker {
        quint64 session = 0;
        quint64 highest = 0;
        /// Bit n tells whether `highest` - n was seen.
        quint64 window = 0;
        quint64 played = 0;
        /// By sequence.
        std::vector<SharedVoiceReceivedFrame> pending;

        bool Accept(quint64 sequence);
    };

    SharedVoiceTransport(const SharedVoiceSession& session, SharedVoiceSession::Access access,
                         std::function<bool()> capturePermission);

    void Run();
    void ReceiveWaiting();
    bool IsGenuine(const UdpSocket::Datagram& datagram, const std::optional<SharedVoiceHeader>& header) const;

    // All below are called under the lock.
    void SetState(SharedVoiceTransportState state);
    /// Sends what is due, and tells how long there is nothing to do.
    std::chrono::milliseconds SendDue();
    void SendControl(Moment now);
    /// None when the oldest speech is dealt with, otherwise how long to wait before trying again.
    std::optional<std::chrono::milliseconds> SendOldestAudio(Moment now);
    UdpSocket::Sent Send(SharedVoiceHeader header, QByteArrayView payload);
    void RemoveOldestOutgoing();
    void DropOutgoing();
    void BeginRegistration(Moment now);
    bool AcceptAcknowledgement(const SharedVoiceHeader& header, Moment now);
    void ReceiveAudio(const SharedVoiceHeader& header, QByteArrayView payload, Moment now);
    Speaker* NextToDeliver(Moment now);
    SharedVoiceReceivedFrame TakeFirst(Speaker& speaker);
    void DropFirst(Speaker& speaker);
    bool HasEnded() const;
    void End(SharedVoiceTransportState state);
    void Fail(const char* code);

    const UdpEndpoint m_relay;
    const std::function<bool()> m_capturePermission;
    const bool m_canTransmit;
    const int m_largestPacket;
    const int m_fewestFrames;
    const int m_mostFrames;
    const Moment m_packetAge;
    const Moment m_reorderHold;
    const Moment m_keepAlive;
    const Moment m_endpointTimeout;

    /// Only the thread uses it once it runs.
    std::optional<SharedVoiceKey> m_key;

    mutable std::mutex m_gate;
    std::unique_ptr<UdpSocket> m_socket;
    /// The first `m_waiting` wait, oldest first; the others are spare buffers.
    std::array<Outgoing, SendDepth> m_outgoing;
    size_t m_waiting = 0;
    std::vector<Control> m_controls;
    std::map<int, Speaker> m_speakers;
    qsizetype m_receivedBytes = 0;
    quint64 m_sequence = 0;
    Moment m_lastConfirmed{};
    Moment m_nextControl{};
    /// Hellos and Pings since the last answer.
    int m_unanswered = 0;
    /// How long the last answer took.
    Moment m_roundTrip{};
    SharedVoiceTransportSnapshot m_counters;

    std::atomic<SharedVoiceTransportState> m_state = SharedVoiceTransportState::Created;
    std::atomic<const char*> m_failureCode = "";
    std::atomic<bool> m_isComplete = true;
    std::thread m_thread;
};

} // namespace Dravelin
