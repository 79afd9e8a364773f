#pragma once

#include "realtime/protocol/MessagePack.h"
#include "realtime/protocol/MessageTypes.h"

namespace Dravelin::Realtime {

/// The only one there is.
inline constexpr quint16 RealtimeProtocolVersion = 1;

/// Every message of the link, in either direction.
struct RealtimeEnvelope {
    quint16 Version = RealtimeProtocolVersion;
    RealtimeMessageType Type{};
    /// An answer repeats that of its request; what is pushed has none.
    std::optional<QString> RequestId;
    qint64 TimestampUnixMs = 0;
    /// The packed record that belongs to the type.
    QByteArray Payload;

    RECORD(Version, Type, RequestId, TimestampUnixMs, Payload)
};

} // namespace Dravelin::Realtime
