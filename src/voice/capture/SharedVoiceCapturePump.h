#pragma once

#include "voice/capture/SharedVoiceCaptureAuthorization.h"
#include "voice/capture/SharedVoicePacketizer.h"
#include "voice/devices/VoiceDevices.h"
#include "voice/sound/SharedVoiceGain.h"

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <thread>

namespace Dravelin {

/// Turns one recording into audio payloads, on a thread of its own: gain, encoding, and sending while the player has
/// the right to speak. What cannot be sent in time is never sent. It ends with its recording.
class SharedVoiceCapturePump {
public:
    using Moment = std::chrono::nanoseconds;
    /// Is called under the authorization's lock.
    using Send = std::function<void(QByteArrayView payload, int frames, Moment created)>;

    /// Belongs to the recording that `authorization` has begun last, and must not outlive it.
    SharedVoiceCapturePump(std::unique_ptr<ISharedVoiceCaptureSource> source,
                           std::unique_ptr<SharedVoicePacketizer> packetizer,
                           SharedVoiceCaptureAuthorization& authorization, quint64 session, Send send,
                           const SharedVoiceInputOptions& options);
    ~SharedVoiceCapturePump();

    /// From any thread; does not wait.
    void Stop();

    /// Whether silence is left out. It is, unless said otherwise.
    void SetSmartSend(bool value) { m_smartSend = value; }
    /// Throws std::invalid_argument.
    void SetOptions(const SharedVoiceInputOptions& options);

    bool IsCompleted() const { return m_isCompleted; }
    /// Empty unless it ended by itself.
    const char* LastError() const { return m_lastError; }
    // Of the last frame that was read, after the gain.
    float Peak() const { return m_peak; }
    float Rms() const { return m_rms; }

private:
    void Run();
    /// False once the microphone has ended.
    bool ReadWaiting();
    void Submit(QByteArrayView payload, int frames, Moment created);
    void Discard();

    const std::unique_ptr<ISharedVoiceCaptureSource> m_source;
    const std::unique_ptr<SharedVoicePacketizer> m_packetizer;
    SharedVoiceCaptureAuthorization& m_authorization;
    const quint64 m_session;
    const Send m_send;

    /// Guards the wish to stop and the new options.
    std::mutex m_gate;
    std::condition_variable m_wake;
    bool m_isStopping = false;
    std::optional<SharedVoiceInputOptions> m_newOptions;

    std::atomic<bool> m_smartSend = true;
    std::atomic<bool> m_isCompleted = false;
    std::atomic<const char*> m_lastError = "";
    std::atomic<float> m_peak = 0;
    std::atomic<float> m_rms = 0;

    // Used by the pump's thread alone.
    SharedVoiceGain m_gain;
    int m_framesPerPoll;
    std::array<float, SharedVoicePacketizer::FrameSamples> m_frame;
    /// A payload for which there was no right at that moment. It may still go out before it is too old.
    std::vector<char> m_pending;
    int m_pendingFrames = 0;
    Moment m_pendingCreated{};

    std::thread m_thread;
};

} // namespace Dravelin
