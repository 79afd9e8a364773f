#include "engine/sound/LinuxVoiceDevices.h"

#include "engine/sound/Mixer.h"
#include "engine/sound/VoiceOutput.h"
#include "voice/sound/SharedVoiceGain.h"

namespace Dravelin {

namespace {

class LinuxVoiceCapture : public ISharedVoiceCapture {
public:
    explicit LinuxVoiceCapture(std::shared_ptr<Microphone> microphone) : m_microphone(std::move(microphone)) {}
    ~LinuxVoiceCapture() override { Stop(); }

    /// Also without a microphone: the table is heard all the same, and only the start fails.
    Status PrepareRoute(SharedVoiceRoute) override { return Status::Done; }

    Status Start(const SharedVoiceInputOptions& options) override {
        if (!m_recording) {
            if (!m_microphone->IsReleased())
                return Status::Pending;
            m_recording = m_microphone->Open(options, Mixer::Current().Played());
        }
        switch (m_recording->CurrentState()) {
        case Microphone::State::Opening: return Status::Pending;
        case Microphone::State::Running: return Status::Done;
        case Microphone::State::Ended: break;
        }
        m_recording.reset();
        return Status::Failed;
    }

    void Stop() override {
        if (const auto recording = std::exchange(m_recording, nullptr))
            recording->Close();
    }

    bool SetRoute(SharedVoiceRoute) override { return true; }
    bool HasRouteChangeFailed() const override { return false; }
    void SetHardwareAgc(bool enabled) override {
        if (m_recording)
            m_recording->SetGainControl(enabled);
    }

    // Applications share the sound here, so none takes it from another.
    bool IsInterrupted() const override { return false; }
    bool RecoverFocus() override { return false; }
    FocusRecovery FocusRecoveryStatus() const override { return FocusRecovery::None; }

    Result Read(std::span<float> frame) override { return m_recording ? m_recording->Read(frame) : Result::Ended; }
    bool IsRunning() const override { return m_recording && m_recording->CurrentState() == Microphone::State::Running; }
    void DiscardPending() override {
        if (m_recording)
            m_recording->DiscardPending();
    }

private:
    const std::shared_ptr<Microphone> m_microphone;
    std::shared_ptr<Microphone::Recording> m_recording;
};

class LinuxVoicePlugin : public IVoicePlugin {
public:
    LinuxVoicePlugin(std::shared_ptr<Microphone> microphone, size_t length)
        : m_microphone(std::move(microphone)), m_ring(length) {
        const SharedVoiceInputOptions usual;
        for (const auto& [setting, value] : {std::pair(Setting::SpeakerMode, 1.0f),
                                             {Setting::Gain, 1},
                                             {Setting::MicBoost, 1},
                                             {Setting::EchoCancellation, 1},
                                             {Setting::NoiseSuppression, 1},
                                             {Setting::AgcTargetRms, usual.TargetRms},
                                             {Setting::AgcLimiter, usual.LimiterThreshold},
                                             {Setting::AgcMaxGain, usual.MaximumGain},
                                             {Setting::AgcMinGain, usual.MinimumGain},
                                             {Setting::AgcAttack, usual.AttackMilliseconds / 1000},
                                             {Setting::AgcRelease, usual.ReleaseMilliseconds / 1000}})
            m_settings[setting] = value;
    }
    ~LinuxVoicePlugin() override { StopMic(); }

    void StartMic() override {
        m_isOn = true;
        Open();
    }
    void StopMic() override {
        m_isOn = false;
        if (const auto recording = std::exchange(m_recording, nullptr))
            recording->Close();
    }
    bool IsRecording() const override {
        return m_isOn && (!m_recording || m_recording->CurrentState() != Microphone::State::Ended);
    }

    int GetPosition() override {
        Open();
        std::array<float, 960> frame;
        while (m_recording && m_recording->Read(frame) == ISharedVoiceCaptureSource::Result::Frame) {
            m_gain.Process(frame);
            for (const float sample : frame) {
                m_ring[m_position] = sample;
                m_position = (m_position + 1) % m_ring.size();
            }
        }
        return int(m_position);
    }
    std::span<const float> GetData() const override { return m_ring; }

    bool Supports(Setting setting) const override {
        return setting == Setting::SpeakerMode || setting == Setting::EchoCancellation ||
               setting == Setting::NoiseSuppression || setting == Setting::AutoGainProcess;
    }
    void Set(Setting setting, double value) override {
        m_settings[setting] = value;
        if (setting == Setting::SpeakerMode)
            Mixer::Current().SetLiveVolume(value ? 1 : Mixer::EarpieceVolume);
        else
            m_gain.SetOptions(GainOptions());
    }
    double Get(Setting setting) const override { return m_settings.value(setting); }

private:
    /// Whatever closed before gets the time to let go of the device.
    void Open() {
        if (!m_isOn || m_recording || !m_microphone->IsReleased())
            return;
        SharedVoiceInputOptions options;
        options.HardwareAgc = false;
        options.EchoCancellation = Get(Setting::EchoCancellation);
        options.NoiseSuppression = Get(Setting::NoiseSuppression);
        m_recording = m_microphone->Open(options, Mixer::Current().Played());
    }

    SharedVoiceInputOptions GainOptions() const {
        const auto within = [this](Setting setting, float lowest, float highest) {
            return std::clamp(float(Get(setting)), lowest, highest);
        };
        SharedVoiceInputOptions options;
        const float gain = Get(Setting::GainProcess) ? within(Setting::Gain, 0, 16) : 1;
        options.GainMultiplier = std::min(16.0f, gain * within(Setting::MicBoost, 0, 16));
        options.AdaptiveGain = options.Limiter = Get(Setting::AutoGainProcess) || Get(Setting::NewAgcEnabled);
        options.TargetRms = within(Setting::AgcTargetRms, 0.001f, 1);
        options.LimiterThreshold = within(Setting::AgcLimiter, 0.05f, 1);
        options.MinimumGain = within(Setting::AgcMinGain, 0.001f, 16);
        options.MaximumGain = within(Setting::AgcMaxGain, options.MinimumGain, 32);
        options.AttackMilliseconds = 1000 * within(Setting::AgcAttack, 0.001f, 1);
        options.ReleaseMilliseconds = 1000 * within(Setting::AgcRelease, 0.001f, 3);
        return options;
    }

    const std::shared_ptr<Microphone> m_microphone;
    std::shared_ptr<Microphone::Recording> m_recording;
    bool m_isOn = false;
    std::vector<float> m_ring;
    size_t m_position = 0;
    QMap<Setting, double> m_settings;
    SharedVoiceGain m_gain{{.GainMultiplier = 1}};
};

} // namespace

std::unique_ptr<ISharedVoiceCapture> LinuxVoiceDevices::MakeCapture() {
    return std::make_unique<LinuxVoiceCapture>(m_microphone);
}

std::unique_ptr<ISharedVoiceOutputDevice> LinuxVoiceDevices::MakeOutput(SharedVoiceRoute route) {
    return std::make_unique<VoiceOutput>(Mixer::Current(), route);
}

std::unique_ptr<IVoicePlugin> LinuxVoiceDevices::MakePlugin(int sampleRate, int lengthInSeconds) {
    return std::make_unique<LinuxVoicePlugin>(m_microphone, size_t(sampleRate * lengthInSeconds));
}

} // namespace Dravelin
