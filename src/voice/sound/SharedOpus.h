#pragma once

#include <QByteArrayView>

#include <memory>
#include <span>

struct OpusDecoder;
struct OpusEncoder;

namespace Dravelin {

// Speech as Opus: 48 kHz, one channel. Each object is for one thread at a time, and allocates only when it is made.

namespace SharedOpusCodec {
/// Of the library, such as "libopus 1.3.1".
const char* GetVersion();
} // namespace SharedOpusCodec

class SharedOpusEncoder {
public:
    static constexpr int HighestBitrate = 512'000;
    static constexpr int LargestPacket = 4000;

    /// Throws std::invalid_argument for values out of range, and std::runtime_error when Opus refuses them.
    SharedOpusEncoder(int bitrate, int complexity, int maxFrameBytes);

    /// Encodes one frame and gives the packet's length. Throws std::runtime_error for a length that no frame has.
    int Encode(std::span<const float> pcm, std::span<char> output);

private:
    int m_maximumBytes;
    std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> m_state;
};

class SharedOpusDecoder {
public:
    /// Throws std::runtime_error.
    SharedOpusDecoder();

    /// Gives the number of samples: none for a packet that is broken or longer than `output`. With `fec` it fills
    /// `output` with what was lost before this packet instead, as far as the packet repeats it.
    size_t Decode(QByteArrayView packet, std::span<float> output, bool fec = false);
    /// Fills `output` in place of what was lost, with a sound made up from what came before.
    size_t DecodeLostFrame(std::span<float> output) { return DecodeOrConceal({}, output, false); }
    /// Forgets all that it has heard.
    void Reset();

private:
    size_t DecodeOrConceal(QByteArrayView packet, std::span<float> output, bool fec);

    std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> m_state;
    float m_softClip = 0;
};

} // namespace Dravelin
