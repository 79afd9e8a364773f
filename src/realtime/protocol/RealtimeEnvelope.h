#pragma once

#include "realtime/protocol/MessagePack.h"
#include "realtime/protocol/MessageTypes.h"

namespace Dravelin::Realtime {

namespace RealtimeProtocolVersion {
/// The only one there is.
inline constexpr quint16 Current = 1;
} // namespace RealtimeProtocolVersion

/// Every message of the link, in either direction.
struct RealtimeEnvelope {
    quint16 Version = RealtimeProtocolVersion::Current;
    RealtimeMessageType Type{};
    /// An answer repeats that of its request; what is pushed has none.
    std::optional<QString> RequestId;
    qint64 TimestampUnixMs = 0;
    /// The packed record that belongs to the type.
    QByteArray Payload;

    RECORD(Version, Type, RequestId, TimestampUnixMs, Payload)
};

inline namespace RealtimeProtocolSerializer {

template <class T>
RealtimeEnvelope CreateEnvelope(RealtimeMessageType type, std::optional<QString> requestId, qint64 timestampUnixMs,
                                const T& payload) {
    return {.Type = type,
            .RequestId = std::move(requestId),
            .TimestampUnixMs = timestampUnixMs,
            .Payload = SerializePayload(payload)};
}

inline QByteArray SerializeEnvelope(const RealtimeEnvelope& envelope) {
    return SerializePayload(envelope);
}

inline RealtimeEnvelope DeserializeEnvelope(const QByteArray& bytes) {
    return DeserializePayload<RealtimeEnvelope>(bytes);
}

} // namespace RealtimeProtocolSerializer

} // namespace Dravelin::Realtime
