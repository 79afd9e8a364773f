#pragma once

#include "voice/sound/SharedVoiceInputOptions.h"

#include <memory>
#include <optional>
#include <span>

// The phone's part in the talk at the table. All sound is 48 kHz with one channel. What the main thread calls answers
// at once; whatever takes longer goes on by itself, and is asked about again.

namespace Dravelin {

/// An open microphone, as the capture thread sees it. No operation waits.
class ISharedVoiceCaptureSource {
public:
    enum class Result {
        Frame,
        NothingYet,
        /// Something is missing between the last frame and the next.
        Gap,
        Ended,
    };

    virtual ~ISharedVoiceCaptureSource() = default;

    /// Fills in the next 20 ms.
    virtual Result Read(std::span<float> frame) = 0;
    virtual bool IsRunning() const = 0;
    /// Forgets what was recorded and not yet read.
    virtual void DiscardPending() = 0;
};

/// The microphone of the shared voice. The main thread makes, opens and closes it; the capture thread reads. It is gone
/// for good when it is destroyed, though the device may take a moment longer.
class ISharedVoiceCapture : public ISharedVoiceCaptureSource {
public:
    enum class Status {
        Done,
        /// Ask again.
        Pending,
        Failed,
        /// An earlier microphone has not let go yet.
        MustRelease,
    };
    enum class FocusRecovery { None, Pending, Done, Failed };

    virtual Status PrepareRoute(SharedVoiceRoute route) = 0;
    /// Starts to record; what was read before does not come again.
    virtual Status Start(const SharedVoiceInputOptions& options) = 0;
    virtual void Stop() = 0;

    virtual bool SetRoute(SharedVoiceRoute route) = 0;
    virtual bool HasRouteChangeFailed() const = 0;
    virtual void SetHardwareAgc(bool enabled) = 0;

    /// Whether a call or another application has taken the sound.
    virtual bool IsInterrupted() const = 0;
    /// Asks for the sound back. False when that is refused.
    virtual bool RecoverFocus() = 0;
    virtual FocusRecovery FocusRecoveryStatus() const = 0;
};

/// Plays the speech of the whole table. One thread uses it.
class ISharedVoiceOutputDevice {
public:
    virtual ~ISharedVoiceOutputDevice() = default;

    /// Queues the next 20 ms. False when the device has failed.
    virtual bool Write(std::span<const float> frame) = 0;
    /// Forgets what is queued.
    virtual void Flush() = 0;

    /// False when the device keeps the route it had.
    virtual bool SetRoute(SharedVoiceRoute route) = 0;
    /// None while it is not known.
    virtual std::optional<SharedVoiceRoute> ActualRoute() const = 0;
    virtual bool RouteConfirmed() const = 0;
};

/// The older voice's microphone, which records round a ring. Main thread only.
class IVoicePlugin {
public:
    /// Switches count as on unless they are zero.
    enum class Setting {
        SpeakerMode,
        GainProcess,
        AutoGainProcess,
        NewAgcEnabled,
        LegacyGainModel,
        Gain,
        MicBoost,
        MaxIteration,
        MinGainAutoGain,
        AgcTargetRms,
        AgcLimiter,
        AgcMaxGain,
        AgcMinGain,
        /// In seconds, like the next.
        AgcAttack,
        AgcRelease,
        EchoCancellation,
        NoiseSuppression,
        AutoBluetoothRouting,
        PreferBluetoothSco,
        AllowBtFallbackResample,
        BtScoStartTimeoutMs,
        PreferredBtNativeRate,
    };

    virtual ~IVoicePlugin() = default;

    virtual void StartMic() = 0;
    /// The device may take a moment longer.
    virtual void StopMic() = 0;
    /// False once it was stopped, could not start, or has gone away.
    virtual bool IsRecording() const = 0;

    /// Puts what was recorded into the ring, and tells where the next sample goes.
    virtual int GetPosition() = 0;
    /// The ring.
    virtual std::span<const float> GetData() const = 0;

    /// Whether the setting does anything here.
    virtual bool Supports(Setting setting) const = 0;
    virtual void Set(Setting setting, double value) = 0;
    virtual double Get(Setting setting) const = 0;
};

class IVoiceDevices {
public:
    virtual ~IVoiceDevices() = default;

    virtual bool MayRecord() const = 0;
    /// Asks the player, who answers whenever they like.
    virtual void AskToRecord() = 0;
    /// Whether no microphone holds the device, not even one that was stopped or destroyed.
    virtual bool IsCaptureReleased() const = 0;
    virtual bool HasConnectedHeadset() const = 0;

    // These throw std::runtime_error when there is no such device.
    virtual std::unique_ptr<ISharedVoiceCapture> MakeCapture() = 0;
    virtual std::unique_ptr<ISharedVoiceOutputDevice> MakeOutput(SharedVoiceRoute route) = 0;
    virtual std::unique_ptr<IVoicePlugin> MakePlugin(int sampleRate, int lengthInSeconds) = 0;
};

} // namespace Dravelin
