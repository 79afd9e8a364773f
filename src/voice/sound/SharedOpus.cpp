#include "voice/sound/SharedOpus.h"

#include <opus.h>

#include <stdexcept>
#include <string>

namespace Dravelin {
namespace {

constexpr int SampleRate = 48'000;
constexpr int Channels = 1;

int Check(int result, const char* operation) {
    if (result < 0)
        throw std::runtime_error(std::string(operation) + " failed (" + std::to_string(result) +
                                 "): " + opus_strerror(result));
    return result;
}

} // namespace

const char* SharedOpusCodec::GetVersion() {
    return opus_get_version_string();
}

SharedOpusEncoder::SharedOpusEncoder(int bitrate, int complexity, int maxFrameBytes)
    : m_maximumBytes(maxFrameBytes), m_state(nullptr, opus_encoder_destroy) {
    if (bitrate < 1 || bitrate > HighestBitrate || complexity < 0 || complexity > 10 || maxFrameBytes < 1 ||
        maxFrameBytes > LargestPacket)
        throw std::invalid_argument("Opus has no such bitrate, complexity or packet size.");
    int error = OPUS_OK;
    m_state.reset(opus_encoder_create(SampleRate, Channels, OPUS_APPLICATION_VOIP, &error));
    Check(error, "Opus encoder creation");
    Check(opus_encoder_ctl(m_state.get(), OPUS_SET_BITRATE(bitrate)), "Opus bitrate");
    Check(opus_encoder_ctl(m_state.get(), OPUS_SET_COMPLEXITY(complexity)), "Opus complexity");
    Check(opus_encoder_ctl(m_state.get(), OPUS_SET_SIGNAL(OPUS_SIGNAL_VOICE)), "Opus voice signal");
}

int SharedOpusEncoder::Encode(std::span<const float> pcm, std::span<char> output) {
    const int room = int(std::min(output.size(), size_t(m_maximumBytes)));
    return Check(
        opus_encode_float(m_state.get(), pcm.data(), int(pcm.size()), reinterpret_cast<uchar*>(output.data()), room),
        "Opus float encode");
}

SharedOpusDecoder::SharedOpusDecoder() : m_state(nullptr, opus_decoder_destroy) {
    int error = OPUS_OK;
    m_state.reset(opus_decoder_create(SampleRate, Channels, &error));
    Check(error, "Opus decoder creation");
}

size_t SharedOpusDecoder::Decode(QByteArrayView packet, std::span<float> output, bool fec) {
    // Opus would take an empty packet for a lost one.
    return packet.isEmpty() ? 0 : DecodeOrConceal(packet, output, fec);
}

size_t SharedOpusDecoder::DecodeOrConceal(QByteArrayView packet, std::span<float> output, bool fec) {
    const int samples = opus_decode_float(m_state.get(), reinterpret_cast<const uchar*>(packet.data()),
                                          int(packet.size()), output.data(), int(output.size()), fec);
    if (samples <= 0)
        return 0;
    opus_pcm_soft_clip(output.data(), samples, Channels, &m_softClip);
    return size_t(samples);
}

void SharedOpusDecoder::Reset() {
    opus_decoder_ctl(m_state.get(), OPUS_RESET_STATE);
    m_softClip = 0;
}

} // namespace Dravelin
