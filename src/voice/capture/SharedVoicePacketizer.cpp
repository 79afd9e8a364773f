#include "voice/capture/SharedVoicePacketizer.h"

#include "transport/udp/UdpSocket.h"
#include "voice/wire/SharedVoiceWire.h"

#include <QtEndian>

#include <stdexcept>

namespace Dravelin {
namespace {

constexpr int PayloadHead = 4;
constexpr int LengthBytes = 2;
constexpr int PacketsPerSecond = 50;

/// What each frame may take of a datagram.
int LargestFrame(int seat, int framesPerPacket, int maximumDatagramBytes, int bitrate) {
    if (seat < 0 || seat > 0xffff || framesPerPacket < 1 || framesPerPacket > SharedVoiceWire::MostFrames)
        throw std::invalid_argument("No voice packet has such a seat or count of frames.");
    const int room = maximumDatagramBytes - SharedVoiceWire::HeaderBytes - PayloadHead - LengthBytes * framesPerPacket;
    const int largest = std::min(SharedOpusEncoder::LargestPacket, room / framesPerPacket);
    if (maximumDatagramBytes > UdpSocket::LargestDatagram || largest < 3 || largest * 8 * PacketsPerSecond < bitrate)
        throw std::invalid_argument("Voice bitrate, packet duration and datagram limit are incompatible.");
    return largest;
}

} // namespace

SharedVoicePacketizer::SharedVoicePacketizer(int seat, int framesPerPacket, int maximumDatagramBytes, int bitrate,
                                             int complexity)
    : m_seat(seat), m_framesPerPacket(framesPerPacket),
      m_largestFrame(LargestFrame(seat, framesPerPacket, maximumDatagramBytes, bitrate)),
      m_encoder(bitrate, complexity, m_largestFrame),
      m_payload(size_t(PayloadHead + framesPerPacket * (LengthBytes + m_largestFrame))) {
    ResetPending();
}

void SharedVoicePacketizer::Push(std::span<const float> pcm, bool frameAudible, const Send& send) {
    const auto frame = std::span(m_payload).subspan(m_length + LengthBytes, size_t(m_largestFrame));
    const int length = m_encoder.Encode(pcm, frame);
    qToLittleEndian(quint16(length), m_payload.data() + m_length);
    m_length += size_t(LengthBytes + length);
    m_isAudible |= frameAudible;
    if (++m_frames < m_framesPerPacket)
        return;
    qToLittleEndian(quint16(m_seat), m_payload.data());
    qToLittleEndian(quint16(m_frames), m_payload.data() + 2);
    if (m_isAudible)
        send({m_payload.data(), qsizetype(m_length)}, m_frames);
    ResetPending();
}

void SharedVoicePacketizer::ResetPending() {
    m_length = PayloadHead;
    m_frames = 0;
    m_isAudible = false;
}

} // namespace Dravelin
