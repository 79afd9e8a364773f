#pragma once

#include "voice/devices/VoiceDevices.h"

namespace Dravelin {

/// The player's microphone on the shared voice. It prepares the device, opens and closes it, and lends what is recorded
/// to a capture thread. What the device needs time for returns false with a code that ends in "Pending" or "Preparing";
/// the next attempt goes on from there. Main thread only.
class SharedVoiceInput {
public:
    /// Throws std::invalid_argument.
    SharedVoiceInput(std::shared_ptr<IVoiceDevices> devices, const SharedVoiceInputOptions& options);
    ~SharedVoiceInput();

    bool PrepareRoute();
    /// Asks the player for the permission if that is missing and `requestPermission` is set.
    bool Start(bool requestPermission);
    /// Keeps the route. Nothing recorded so far is read any more once it has returned.
    void Stop();

    /// For one capture thread at a time; none unless the input runs. It may outlive the input, and ends when that
    /// stops.
    std::unique_ptr<ISharedVoiceCaptureSource> CreateThreadSource();

    /// Throws std::invalid_argument for a multiplier out of its range.
    void SetGain(bool adaptive, float multiplier);
    void SetHardwareAgc(bool enabled);
    bool SetRoute(SharedVoiceRoute route);

    /// Whether a call or another application has taken the sound, and whether it can be had back.
    bool IsAudioInterrupted() const;
    bool RequestAudioFocusRecovery();
    ISharedVoiceCapture::FocusRecovery AudioFocusRecoveryStatus() const;

    bool IsRoutePrepared() const { return m_isRoutePrepared; }
    bool IsPreparingRoute() const;
    bool RouteChangeFailed() const;
    bool IsRunning() const;
    const SharedVoiceInputOptions& Options() const { return m_options; }

    /// "MicrophoneReleasePending", "AudioRoutePreparing", "AudioRouteStartFailed", "AudioRouteUnavailable",
    /// "MicrophonePermissionRequired", "MicrophoneStartPending", "MicrophoneStartFailed", or empty.
    const char* LastError() const { return m_lastError; }

private:
    class ThreadSource;
    struct Shared;

    bool Refuse(const char* error);
    void ReleaseRoute();

    const std::shared_ptr<IVoiceDevices> m_devices;
    SharedVoiceInputOptions m_options;
    /// Shared with the source that the capture thread reads.
    const std::shared_ptr<Shared> m_shared;
    bool m_isRoutePrepared = false;
    const char* m_lastError = "";
};

} // namespace Dravelin
