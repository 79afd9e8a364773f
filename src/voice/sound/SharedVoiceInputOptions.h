#pragma once

namespace Dravelin {

/// Where the table is heard.
enum class SharedVoiceRoute { Auto, Speaker, Earpiece, Bluetooth, Headset };

/// How the microphone is opened, and what is done to its sound before it is encoded.
struct SharedVoiceInputOptions {
    // The device's own processing.
    bool HardwareAgc = true;
    bool EchoCancellation = true;
    bool NoiseSuppression = true;
    bool PreferPrimaryMicrophone = true;
    SharedVoiceRoute Route = SharedVoiceRoute::Auto;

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

    /// So many frames are read in a row, if they wait.
    int MaximumFramesPerPoll = 8;

    /// The gain that belongs to the player's choice of a boost.
    static constexpr float PresetMultiplier(bool isBoosted) { return isBoosted ? 1.3f : 1.1f; }

    /// Throws std::invalid_argument for a value out of its range.
    void Validate() const;
};

} // namespace Dravelin
