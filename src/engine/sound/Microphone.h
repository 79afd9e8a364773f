#pragma once

#include "voice/devices/VoiceDevices.h"
#include "voice/sound/SharedPcmRing.h"

#include <QThread>

#include <atomic>
#include <mutex>

namespace Dravelin {

/// The system's default input, without the echo of the speakers. A device is open only while there is a Recording. All
/// that takes time runs on a thread of its own; the main thread opens and closes, and never waits.
class Microphone {
public:
    enum class State { Opening, Running, Ended };

    /// One opening. Whoever made it closes it; one other thread may read.
    class Recording {
    public:
        Recording(const SharedVoiceInputOptions& options, std::shared_ptr<SharedPcmRing> played)
            : m_options(options), m_played(std::move(played)), m_hasGainControl(options.HardwareAgc) {}

        /// From now on nothing more is read, though the device takes a moment to close.
        void Close() { m_state = State::Ended; }
        State CurrentState() const { return m_state; }
        void SetGainControl(bool enabled) { m_hasGainControl = enabled; }

        ISharedVoiceCaptureSource::Result Read(std::span<float> frame);
        void DiscardPending();

    private:
        friend class Microphone;
        class Device;

        const SharedVoiceInputOptions m_options;
        const std::shared_ptr<SharedPcmRing> m_played;
        std::atomic<bool> m_hasGainControl;
        std::atomic<State> m_state = State::Opening;
        std::atomic<bool> m_hasGap = false;
        SharedPcmRing m_recorded{LongestWait};
    };

    Microphone();
    ~Microphone();

    /// `played` is what the speakers are given; the recording is the only one that reads it.
    std::shared_ptr<Recording> Open(const SharedVoiceInputOptions& options, std::shared_ptr<SharedPcmRing> played);
    /// Whether no recording, not even a closed one, still holds the device.
    bool IsReleased() const { return m_held == 0; }

private:
    /// What is not read in time is too old to be sent.
    static constexpr int LongestWait = 48 * 160;

    QThread m_thread;
    QObject* const m_worker;
    std::atomic<int> m_held = 0;
};

} // namespace Dravelin
