#pragma once

#include <memory>
#include <span>

namespace webrtc {
class AudioProcessing;
}

namespace Dravelin {

/// Takes the sound of the speakers, steady noise and differences of loudness out of a microphone's. For one thread. All
/// blocks are 10 ms long, at 48 kHz with one channel.
class EchoCanceller {
public:
    static constexpr size_t BlockSamples = 480;
    using Block = std::span<float, BlockSamples>;

    EchoCanceller(bool cancelsEcho, bool suppressesNoise);
    ~EchoCanceller();

    void SetGainControl(bool enabled);
    /// What the speakers were given. It has to come before the microphone's block that holds its echo.
    void AddPlayed(Block played);
    void Process(Block recorded);

private:
    std::unique_ptr<webrtc::AudioProcessing> m_processing;
};

} // namespace Dravelin
