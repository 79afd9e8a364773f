#pragma once

#include <span>

namespace Dravelin {

/// What is done to the microphone's sound before it is encoded.
struct SharedVoiceInputOptions {
    /// Steers the loudness towards `TargetRms`, down within the attack's time and up within the release's.
    bool AdaptiveGain = false;
    bool Limiter = false;
    bool NoiseGate = false;
    float GainMultiplier = 1.1f;
    float TargetRms = 0.1f;
    float MinimumGain = 0.5f;
    float MaximumGain = 8;
    float AttackMilliseconds = 25;
    float ReleaseMilliseconds = 180;
    float LimiterThreshold = 0.95f;
    float NoiseGateRms = 0.0005f;
    float NoiseGateAttenuation = 0.15f;

    /// Throws std::invalid_argument for a value out of its range.
    void Validate() const;
};

/// The gain of one microphone, for one thread at a time. It does not allocate.
class SharedVoiceGain {
public:
    /// Throws std::invalid_argument.
    explicit SharedVoiceGain(const SharedVoiceInputOptions& options) { SetOptions(options); }
    /// Keeps the adaptive gain, as far as the new limits allow. Throws std::invalid_argument.
    void SetOptions(const SharedVoiceInputOptions& next);

    /// Changes a frame of 48 kHz in place.
    void Process(std::span<float> samples);

    /// Of the last frame, after the gain.
    float Peak() const { return m_level.peak; }
    float Rms() const { return m_level.rms; }

private:
    struct Level {
        float peak = 0;
        float rms = 0;
    };

    static Level Measure(std::span<const float> samples);
    float Adapt(Level level, size_t count);

    SharedVoiceInputOptions m_options;
    float m_gain = 1;
    Level m_level;
};

} // namespace Dravelin
