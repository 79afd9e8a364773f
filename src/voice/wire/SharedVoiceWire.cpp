#include "voice/wire/SharedVoiceWire.h"

#include "transport/udp/UdpSocket.h"

#include <QtEndian>
#include <openssl/core_names.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace Dravelin {
namespace {

constexpr quint8 Version = 2;
constexpr std::array<char, 5> Opening = {'D', 'R', 'V', '2', Version};

enum Offset { AtKind = 5, AtReserved = 6, AtFields = 8, AtTag = 64 };
constexpr int TagBytes = SharedVoiceWire::HeaderBytes - AtTag;

/// Passes over the signed fields of a header, from AtFields to AtTag, in the order of the wire.
void VisitFields(auto& header, auto&& field) {
    field(header.RoomEpoch.data1);
    field(header.RoomEpoch.data2);
    field(header.RoomEpoch.data3);
    for (auto& byte : header.RoomEpoch.data4)
        field(byte);
    field(header.SessionId);
    field(header.Seat);
    field(header.Sequence);
    field(header.PayloadLength);
    field(header.FrameCount);
    field(header.TimeAnchorId);
    field(header.RelativeMicroseconds);
}

bool HasValidShape(const SharedVoiceHeader& header) {
    if (header.Kind < SharedVoiceKind::Hello || header.Kind > SharedVoiceKind::Pong || header.RoomEpoch.isNull() ||
        header.SessionId == 0 || header.Seat < 0 || header.Sequence == 0)
        return false;
    if (header.IsAudio())
        return header.FrameCount >= 1 && header.FrameCount <= SharedVoiceWire::MostFrames &&
               header.PayloadLength >= SharedVoiceWire::SmallestAudio;
    return header.PayloadLength == 0 && header.FrameCount == 0 && header.TimeAnchorId == 0 &&
           header.RelativeMicroseconds == 0;
}

/// The signature of a packet, which covers all but the place where it stands.
std::array<uchar, TagBytes> Sign(QByteArrayView packet, const SharedVoiceKey& key) {
    static EVP_MAC* const algorithm = EVP_MAC_fetch(nullptr, "HMAC", nullptr);
    static char digest[] = "SHA256";
    static const OSSL_PARAM settings[] = {OSSL_PARAM_construct_utf8_string(OSSL_MAC_PARAM_DIGEST, digest, 0),
                                          OSSL_PARAM_construct_end()};
    const std::unique_ptr<EVP_MAC_CTX, decltype(&EVP_MAC_CTX_free)> context(EVP_MAC_CTX_new(algorithm),
                                                                            EVP_MAC_CTX_free);
    const auto add = [&](QByteArrayView part) {
        return EVP_MAC_update(context.get(), reinterpret_cast<const uchar*>(part.data()), size_t(part.size()));
    };
    std::array<uchar, 32> whole;
    size_t length = 0;
    if (!context || !EVP_MAC_init(context.get(), key.Bytes(), SharedVoiceKey::Size, settings) ||
        !add(packet.first(AtTag)) || !add(packet.sliced(SharedVoiceWire::HeaderBytes)) ||
        !EVP_MAC_final(context.get(), whole.data(), &length, whole.size()))
        throw std::runtime_error("A voice packet could not be signed.");
    std::array<uchar, TagBytes> tag;
    std::copy_n(whole.begin(), TagBytes, tag.begin());
    OPENSSL_cleanse(whole.data(), whole.size());
    return tag;
}

} // namespace

SharedVoiceKey::SharedVoiceKey(QByteArrayView bytes) {
    if (bytes.size() != Size)
        throw std::invalid_argument("A voice key has 32 bytes.");
    std::ranges::copy(bytes, m_bytes.begin());
}

SharedVoiceKey::~SharedVoiceKey() {
    OPENSSL_cleanse(m_bytes.data(), m_bytes.size());
}

QByteArray SharedVoiceWire::Encode(const SharedVoiceHeader& header, QByteArrayView payload, const SharedVoiceKey& key) {
    if (!HasValidShape(header) || header.PayloadLength != payload.size() ||
        HeaderBytes + payload.size() > UdpSocket::LargestDatagram)
        throw std::invalid_argument("Invalid shared voice packet shape.");
    QByteArray packet(HeaderBytes + payload.size(), '\0');
    std::ranges::copy(Opening, packet.begin());
    packet[AtKind] = char(header.Kind);
    char* at = packet.data() + AtFields;
    VisitFields(header, [&](auto value) {
        qToLittleEndian(value, at);
        at += sizeof value;
    });
    std::ranges::copy(payload, packet.begin() + HeaderBytes);
    std::ranges::copy(Sign(packet, key), packet.begin() + AtTag);
    return packet;
}

std::optional<SharedVoiceHeader> SharedVoiceWire::TryRead(QByteArrayView packet) {
    if (packet.size() < HeaderBytes || packet.size() > UdpSocket::LargestDatagram ||
        !std::equal(Opening.begin(), Opening.end(), packet.begin()) || packet[AtReserved] != 0 ||
        packet[AtReserved + 1] != 0)
        return std::nullopt;
    SharedVoiceHeader header{.Kind = SharedVoiceKind(packet[AtKind])};
    const char* at = packet.data() + AtFields;
    VisitFields(header, [&](auto& value) {
        value = qFromLittleEndian<std::remove_reference_t<decltype(value)>>(at);
        at += sizeof value;
    });
    if (!HasValidShape(header) || header.PayloadLength != packet.size() - HeaderBytes)
        return std::nullopt;
    return header;
}

bool SharedVoiceWire::Authenticate(QByteArrayView packet, const SharedVoiceKey& key) {
    return CRYPTO_memcmp(Sign(packet, key).data(), packet.data() + AtTag, TagBytes) == 0;
}

std::optional<QByteArrayView> SharedVoiceWire::TakeFrame(QByteArrayView& frames) {
    if (frames.size() < 2)
        return std::nullopt;
    const auto length = qFromLittleEndian<quint16>(frames.data());
    if (length > frames.size() - 2)
        return std::nullopt;
    const QByteArrayView frame = frames.sliced(2, length);
    frames = frames.sliced(2 + length);
    return frame;
}

bool SharedVoiceWire::ValidatePayload(const SharedVoiceHeader& header, QByteArrayView payload, int minimumFrames,
                                      int maximumFrames) {
    if (payload.size() != header.PayloadLength)
        return false;
    if (!header.IsAudio())
        return payload.isEmpty() && header.FrameCount == 0;
    if (payload.size() < SmallestAudio || header.FrameCount < minimumFrames || header.FrameCount > maximumFrames ||
        qFromLittleEndian<quint16>(payload.data()) != header.Seat ||
        qFromLittleEndian<quint16>(payload.data() + 2) != header.FrameCount)
        return false;
    QByteArrayView frames = FramesOf(payload);
    for (int index = 0; index < header.FrameCount; ++index) {
        const std::optional<QByteArrayView> frame = TakeFrame(frames);
        if (!frame || frame->isEmpty())
            return false;
    }
    return frames.isEmpty();
}

} // namespace Dravelin
