#include "voice/capture/SharedVoiceInput.h"

#include "core/Log.h"

#include <mutex>
#include <stdexcept>

namespace Dravelin {

/// The capture thread holds the gate while it is inside the device, so the main thread never takes that away meanwhile.
struct SharedVoiceInput::Shared {
    std::mutex gate;
    std::unique_ptr<ISharedVoiceCapture> capture;
    /// Counts the recordings. A source of an earlier one has ended.
    quint64 recording = 0;
    bool isRunning = false;
    bool isLent = false;
};

class SharedVoiceInput::ThreadSource : public ISharedVoiceCaptureSource {
public:
    explicit ThreadSource(std::shared_ptr<Shared> shared)
        : m_shared(std::move(shared)), m_recording(m_shared->recording) {}
    ~ThreadSource() override {
        std::lock_guard lock(m_shared->gate);
        m_shared->isLent = false;
    }

    Result Read(std::span<float> frame) override {
        std::lock_guard lock(m_shared->gate);
        return IsCurrent() ? m_shared->capture->Read(frame) : Result::Ended;
    }
    bool IsRunning() const override {
        std::lock_guard lock(m_shared->gate);
        return IsCurrent() && m_shared->capture->IsRunning();
    }
    void DiscardPending() override {
        std::lock_guard lock(m_shared->gate);
        if (IsCurrent())
            m_shared->capture->DiscardPending();
    }

private:
    bool IsCurrent() const { return m_shared->isRunning && m_shared->recording == m_recording; }

    const std::shared_ptr<Shared> m_shared;
    const quint64 m_recording;
};

SharedVoiceInput::SharedVoiceInput(std::shared_ptr<IVoiceDevices> devices, const SharedVoiceInputOptions& options)
    : m_devices(std::move(devices)), m_options((options.Validate(), options)), m_shared(std::make_shared<Shared>()) {}

SharedVoiceInput::~SharedVoiceInput() {
    ReleaseRoute();
}

bool SharedVoiceInput::Refuse(const char* error) {
    m_lastError = error;
    return false;
}

void SharedVoiceInput::ReleaseRoute() {
    Stop();
    m_isRoutePrepared = false;
    std::lock_guard lock(m_shared->gate);
    m_shared->capture.reset();
}

bool SharedVoiceInput::PrepareRoute() {
    if (m_isRoutePrepared)
        return true;
    using Status = ISharedVoiceCapture::Status;
    Status status = Status::Failed;
    try {
        if (!m_shared->capture) {
            if (!m_devices->IsCaptureReleased())
                return Refuse("MicrophoneReleasePending");
            m_shared->capture = m_devices->MakeCapture();
        }
        status = m_shared->capture->PrepareRoute(m_options.Route);
    } catch (...) {
        Log::CurrentError("Voice");
    }
    if (status == Status::Pending)
        return Refuse("AudioRoutePreparing");
    if (status != Status::Done) {
        ReleaseRoute();
        return Refuse(status == Status::MustRelease ? "MicrophoneReleasePending" : "AudioRouteStartFailed");
    }
    m_isRoutePrepared = true;
    m_lastError = "";
    return true;
}

bool SharedVoiceInput::Start(bool requestPermission) {
    if (IsRunning())
        return true;
    {
        std::lock_guard lock(m_shared->gate);
        if (m_shared->isLent)
            return Refuse("MicrophoneReleasePending");
    }
    if (!PrepareRoute())
        return false;
    if (!m_devices->MayRecord()) {
        if (requestPermission)
            m_devices->AskToRecord();
        return Refuse("MicrophonePermissionRequired");
    }
    using Status = ISharedVoiceCapture::Status;
    switch (m_shared->capture->Start(m_options)) {
    case Status::Done: break;
    case Status::Pending: return Refuse("MicrophoneStartPending");
    default: Stop(); return Refuse("MicrophoneStartFailed");
    }
    std::lock_guard lock(m_shared->gate);
    m_shared->isRunning = true;
    m_lastError = "";
    return true;
}

void SharedVoiceInput::Stop() {
    std::lock_guard lock(m_shared->gate);
    m_shared->isRunning = false;
    ++m_shared->recording;
    if (m_shared->capture)
        m_shared->capture->Stop();
}

std::unique_ptr<ISharedVoiceCaptureSource> SharedVoiceInput::CreateThreadSource() {
    std::lock_guard lock(m_shared->gate);
    if (!m_shared->isRunning || m_shared->isLent)
        return nullptr;
    m_shared->isLent = true;
    return std::make_unique<ThreadSource>(m_shared);
}

void SharedVoiceInput::SetGain(bool adaptive, float multiplier) {
    SharedVoiceInputOptions next = m_options;
    next.AdaptiveGain = adaptive;
    next.GainMultiplier = multiplier;
    next.Validate();
    m_options = next;
}

void SharedVoiceInput::SetHardwareAgc(bool enabled) {
    m_options.HardwareAgc = enabled;
    if (m_shared->capture)
        m_shared->capture->SetHardwareAgc(enabled);
}

bool SharedVoiceInput::SetRoute(SharedVoiceRoute route) {
    m_options.Route = route;
    if (!PrepareRoute())
        return false;
    return m_shared->capture->SetRoute(route) || Refuse("AudioRouteUnavailable");
}

bool SharedVoiceInput::IsAudioInterrupted() const {
    return m_shared->capture && m_shared->capture->IsInterrupted();
}

bool SharedVoiceInput::RequestAudioFocusRecovery() {
    return m_shared->capture && m_shared->capture->RecoverFocus();
}

ISharedVoiceCapture::FocusRecovery SharedVoiceInput::AudioFocusRecoveryStatus() const {
    return m_shared->capture ? m_shared->capture->FocusRecoveryStatus() : ISharedVoiceCapture::FocusRecovery::Failed;
}

bool SharedVoiceInput::IsPreparingRoute() const {
    return m_shared->capture && !m_isRoutePrepared;
}

bool SharedVoiceInput::RouteChangeFailed() const {
    return m_shared->capture && m_shared->capture->HasRouteChangeFailed();
}

bool SharedVoiceInput::IsRunning() const {
    return m_shared->isRunning;
}

} // namespace Dravelin
