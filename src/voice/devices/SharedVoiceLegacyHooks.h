#pragma once

#include <functional>

namespace Dravelin {

/// How the older voice asks the newer one, whose controller installs these. Each may be missing. Main thread only.
struct SharedVoiceLegacyHooks {
    /// Whether the newer voice is in use for the current room. Without it nothing below is asked but `LegacyReady`.
    static inline std::function<bool()> IsSelected;
    // These return whether the newer voice has taken the request.
    static inline std::function<bool(bool enabled)> Capture;
    static inline std::function<bool(bool speaker)> SpeakerRoute;
    static inline std::function<bool(bool adaptive, float multiplier)> Gain;
    // What holds for the newer voice.
    static inline std::function<bool()> Adaptive;
    static inline std::function<float()> Multiplier;
    static inline std::function<bool()> Speaker;
    /// Whether no earlier microphone can still hold the device.
    static inline std::function<bool()> LegacyReady;

    static bool Active() { return IsSelected && IsSelected(); }
    static bool TryCapture(bool enabled) { return Active() && Capture && Capture(enabled); }
    static bool TrySpeaker(bool speaker) { return Active() && SpeakerRoute && SpeakerRoute(speaker); }
    static bool TryGain(bool adaptive, float multiplier) { return Active() && Gain && Gain(adaptive, multiplier); }

    static bool AdaptiveEnabled() { return Adaptive && Adaptive(); }
    static float GainMultiplier() { return Multiplier ? Multiplier() : 1.3f; }
    static bool SpeakerEnabled() { return !Speaker || Speaker(); }
    static bool LegacyCaptureReady() { return !LegacyReady || LegacyReady(); }
};

} // namespace Dravelin
