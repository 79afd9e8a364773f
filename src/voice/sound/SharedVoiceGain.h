#pragma once

#include "voice/sound/SharedVoiceInputOptions.h"

#include <span>

namespace Dravelin {

/// The gain of one microphone, for one thread at a time. It does not allocate.
class SharedVoiceGain {
public:
    /// Throws std::invalid_argument.
    explicit SharedVoiceGain(const SharedVoiceInputOptions& options) { SetOptions(options); }
    /// Keeps the adaptive gain, as far as the new limits allow. Throws std::invalid_argument.
    void SetOptions(const SharedVoiceInputOptions& next);

    /// Changes a frame of 48 kHz in place.
    void Process(std::span<float> samples);

    /// The peak of the last frame, after the gain.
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
