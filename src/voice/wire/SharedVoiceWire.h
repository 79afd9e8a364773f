#pragma once

#include <QByteArrayView>
#include <QUuid>

#include <array>
#include <optional>

namespace Dravelin {

enum class SharedVoiceKind : quint8 {
    /// From the client: asks for a registration. Answered by HelloAck.
    Hello = 1,
    HelloAck = 2,
    /// From the client: its own speech.
    Audio = 3,
    /// To the client: another member's speech.
    RelayAudio = 4,
    /// From the client: keeps the registration alive. Answered by Pong.
    Ping = 5,
    Pong = 6,
};

struct SharedVoiceHeader {
    SharedVoiceKind Kind = SharedVoiceKind::Hello;
    QUuid RoomEpoch;
    /// These three are the sender's; those of RelayAudio are the speaker's, and an acknowledgement repeats what it
    /// answers.
    quint64 SessionId = 0;
    qint32 Seat = 0;
    quint64 Sequence = 0;
    quint16 PayloadLength = 0;
    quint16 FrameCount = 0;
    /// For speech: the sequence of a Hello or Ping, and the time from there to the speech's origin. Audio counts from
    /// the arrival of the acknowledgement; RelayAudio names one of its receiver's and counts from when the relay got
    /// it.
    quint64 TimeAnchorId = 0;
    qint64 RelativeMicroseconds = 0;

    bool IsAudio() const { return Kind == SharedVoiceKind::Audio || Kind == SharedVoiceKind::RelayAudio; }
    bool operator==(const SharedVoiceHeader&) const = default;
};

/// The secret of one voice session. Its bytes are wiped when it goes.
class SharedVoiceKey {
public:
    static constexpr int Size = 32;

    explicit SharedVoiceKey(QByteArrayView bytes);
    SharedVoiceKey(const SharedVoiceKey&) = default;
    SharedVoiceKey& operator=(const SharedVoiceKey&) = default;
    ~SharedVoiceKey();

    const uchar* Bytes() const { return m_bytes.data(); }

private:
    std::array<uchar, Size> m_bytes;
};

/// The datagrams between a client and the voice relay: a header, signed together with what follows it, then either
/// nothing or a list of Opus packets of 20 ms each. Any thread may use it.
namespace SharedVoiceWire {

constexpr int HeaderBytes = 80;
constexpr int MostFrames = 50;
/// Seat, frame count, and one packet of one byte.
constexpr int SmallestAudio = 7;

/// Throws std::invalid_argument for what TryRead would refuse.
QByteArray Encode(const SharedVoiceHeader& header, QByteArrayView payload, const SharedVoiceKey& key);
/// The header, if it has the right shape. It says nothing about who sent it.
std::optional<SharedVoiceHeader> TryRead(QByteArrayView packet);
/// Whether a packet that TryRead accepts was signed with the key.
bool Authenticate(QByteArrayView packet, const SharedVoiceKey& key);

/// Whether the payload holds what its header says.
bool ValidatePayload(const SharedVoiceHeader& header, QByteArrayView payload, int minimumFrames, int maximumFrames);

/// The list of Opus packets behind an audio payload's seat and frame count.
inline QByteArrayView FramesOf(QByteArrayView payload) {
    return payload.sliced(4);
}
/// Cuts the first packet off a list. None if the list is broken there.
std::optional<QByteArrayView> TakeFrame(QByteArrayView& frames);

} // namespace SharedVoiceWire
} // namespace Dravelin
