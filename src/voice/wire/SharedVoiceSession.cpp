#include "voice/wire/SharedVoiceSession.h"

#include <openssl/crypto.h>

namespace Dravelin {
namespace {

constexpr int LongestKeyText = 64;

bool IsWithin(int value, int lowest, int highest) {
    return lowest <= value && value <= highest;
}

/// Only the form with hyphens and without braces.
QUuid ReadEpoch(const QString& text) {
    const QUuid epoch(text);
    return epoch.toString(QUuid::WithoutBraces).compare(text, Qt::CaseInsensitive) == 0 ? epoch : QUuid();
}

/// Zero for anything but digits.
quint64 ReadIdentity(const QString& text) {
    const bool isNumber = std::ranges::all_of(text, [](QChar each) { return each >= u'0' && each <= u'9'; });
    return isNumber ? text.toULongLong() : 0;
}

std::optional<SharedVoiceKey> ReadKey(const QString& text) {
    if (text.size() > LongestKeyText)
        return std::nullopt;
    auto decoded = QByteArray::fromBase64Encoding(text.toLatin1(), QByteArray::AbortOnBase64DecodingErrors);
    std::optional<SharedVoiceKey> key;
    if (decoded && decoded.decoded.size() == SharedVoiceKey::Size)
        key.emplace(decoded.decoded);
    OPENSSL_cleanse(decoded.decoded.data(), size_t(decoded.decoded.size()));
    return key;
}

} // namespace

std::optional<SharedVoiceSession::Access>
SharedVoiceSession::TryValidate(const QHostAddress& expectedServerAddress) const {
    const bool isKnownFormat = version == 1 && mode == "SharedPorts" && orderedSessionIds &&
                               headerBytes == SharedVoiceWire::HeaderBytes && voiceProtocolVersion == 2 &&
                               payloadFormat == "zvoip-frame-v1" && codec == 1 && frameDurationMs == 20;
    const bool hasSoundLimits =
        IsWithin(maxPacketAgeMilliseconds, 1, 60'000) && seat >= 0 && (seat <= 0xffff || !canTransmit) &&
        IsWithin(port, 1, 0xffff) &&
        IsWithin(maxPacketBytes, SharedVoiceWire::HeaderBytes + SharedVoiceWire::SmallestAudio,
                 UdpSocket::LargestDatagram) &&
        minFramesPerPacket >= 1 && IsWithin(defaultFramesPerPacket, minFramesPerPacket, maxFramesPerPacket) &&
        maxFramesPerPacket <= SharedVoiceWire::MostFrames && IsWithin(keepAliveSeconds, 1, 300) &&
        IsWithin(endpointTimeoutSeconds, keepAliveSeconds + 1, 3600);
    if (!isKnownFormat || !hasSoundLimits)
        return std::nullopt;

    const QUuid epoch = ReadEpoch(roomEpoch);
    const quint64 identity = ReadIdentity(sessionId);
    const UdpEndpoint relay{QHostAddress(host), quint16(port)};
    if (epoch.isNull() || identity == 0 || relay.address.isNull() ||
        relay != UdpEndpoint{expectedServerAddress, relay.port})
        return std::nullopt;
    const bool namesNobody =
        relay.address.isEqual(QHostAddress(QHostAddress::AnyIPv4), QHostAddress::ConvertV4MappedToIPv4) ||
        relay.address == QHostAddress(QHostAddress::AnyIPv6) || relay.address.isBroadcast();
    std::optional<SharedVoiceKey> secret = ReadKey(key);
    if (namesNobody || !secret)
        return std::nullopt;
    return Access{epoch, identity, relay, *secret};
}

} // namespace Dravelin
