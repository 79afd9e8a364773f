#pragma once

#include "core/Record.h"
#include "transport/udp/UdpSocket.h"
#include "voice/wire/SharedVoiceWire.h"

namespace Dravelin {

/// What a room server grants to a client that may use its voice relay. Nothing in it is to be trusted before
/// TryValidate has accepted it. It holds a secret: never log it, and clear `key` once a transport has it.
struct SharedVoiceSession {
    int version = 0;
    QString mode;
    QString roomEpoch;
    QString sessionId;
    int seat = 0;
    QString host;
    int port = 0;
    QString key;
    int headerBytes = 0;
    int maxPacketBytes = 0;
    int codec = 0;
    int frameDurationMs = 0;
    int defaultFramesPerPacket = 0;
    int minFramesPerPacket = 0;
    int maxFramesPerPacket = 0;
    QString payloadFormat;
    int keepAliveSeconds = 0;
    int endpointTimeoutSeconds = 0;
    bool canTransmit = false;
    bool orderedSessionIds = false;
    int voiceProtocolVersion = 0;
    int maxPacketAgeMilliseconds = 0;

    RECORD(version, mode, roomEpoch, sessionId, seat, host, port, key, headerBytes, maxPacketBytes, codec,
           frameDurationMs, defaultFramesPerPacket, minFramesPerPacket, maxFramesPerPacket, payloadFormat,
           keepAliveSeconds, endpointTimeoutSeconds, canTransmit, orderedSessionIds, voiceProtocolVersion,
           maxPacketAgeMilliseconds)

    struct Access {
        QUuid epoch;
        quint64 identity = 0;
        UdpEndpoint relay;
        SharedVoiceKey secret;
    };

    /// None unless every value is sound and the relay is the very server that the room's link is connected to.
    std::optional<Access> TryValidate(const QHostAddress& expectedServerAddress) const;
};

} // namespace Dravelin
