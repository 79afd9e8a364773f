#pragma once

#include "core/Question.h"

namespace Dravelin {

/// What the older voice asks the newer one, whose controller answers.
struct SharedVoiceLegacyHooks {
    /// Whether the newer voice is in use for the current room. Without it nothing below is asked but `LegacyReady`.
    static inline Question<bool()> IsSelected;
    // These return whether the newer voice has taken the request.
    static inline Question<bool(bool enabled)> Capture;
    static inline Question<bool(bool speaker)> SpeakerRoute;
    static inline Question<bool(bool adaptive, float multiplier)> Gain;
    // What holds for the newer voice.
    static inline Question<bool()> Adaptive;
    static inline Question<float()> Multiplier{1.3f};
    static inline Question<bool()> Speaker{true};
    /// Whether no earlier microphone can still hold the device.
    static inline Question<bool()> LegacyReady{true};

    static bool TryCapture(bool enabled) { return IsSelected() && Capture(enabled); }
    static bool TrySpeaker(bool speaker) { return IsSelected() && SpeakerRoute(speaker); }
    static bool TryGain(bool adaptive, float multiplier) { return IsSelected() && Gain(adaptive, multiplier); }
};

} // namespace Dravelin
