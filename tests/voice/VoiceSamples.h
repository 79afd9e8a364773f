#pragma once

#include "voice/wire/SharedVoiceSession.h"

#include <QtEndian>

#include <numeric>

namespace Dravelin {

/// The bytes 0 to 31.
inline QByteArray KeyBytes() {
    QByteArray bytes(SharedVoiceKey::Size, '\0');
    std::iota(bytes.begin(), bytes.end(), '\0');
    return bytes;
}

/// What a relay on this machine would grant to seat 3.
inline SharedVoiceSession SampleSession() {
    return {.version = 1,
            .mode = "SharedPorts",
            .roomEpoch = "01020304-0506-0708-090a-0b0c0d0e0f10",
            .sessionId = "1000",
            .seat = 3,
            .host = "127.0.0.1",
            .port = 40'000,
            .key = KeyBytes().toBase64(),
            .headerBytes = 80,
            .maxPacketBytes = 1200,
            .codec = 1,
            .frameDurationMs = 20,
            .defaultFramesPerPacket = 5,
            .minFramesPerPacket = 1,
            .maxFramesPerPacket = 10,
            .payloadFormat = "zvoip-frame-v1",
            .keepAliveSeconds = 25,
            .endpointTimeoutSeconds = 60,
            .canTransmit = true,
            .orderedSessionIds = true,
            .voiceProtocolVersion = 2,
            .maxPacketAgeMilliseconds = 250};
}

/// An audio payload of these Opus packets.
inline QByteArray Payload(int seat, const QByteArrayList& frames) {
    const auto number = [](qsizetype value) {
        const quint16 bytes = qToLittleEndian(quint16(value));
        return QByteArray(reinterpret_cast<const char*>(&bytes), 2);
    };
    QByteArray payload = number(seat) + number(frames.size());
    for (const QByteArray& frame : frames)
        payload += number(frame.size()) + frame;
    return payload;
}

} // namespace Dravelin
