#include "voice/capture/SharedVoiceCapturePump.h"

#include "core/Log.h"
#include "core/Time.h"

#include <utility>

namespace Dravelin {
namespace {

using namespace std::chrono_literals;

constexpr std::chrono::milliseconds Pause = 5ms;
/// From the reading of a frame to its sending, and how long a recording may wait for the right to speak.
constexpr std::chrono::nanoseconds LongestDelay = 150ms;
constexpr float QuietestSpeech = 0.0003f;

} // namespace

SharedVoiceCapturePump::SharedVoiceCapturePump(std::unique_ptr<ISharedVoiceCaptureSource> source,
                                               std::unique_ptr<SharedVoicePacketizer> packetizer,
                                               SharedVoiceCaptureAuthorization& authorization, quint64 session,
                                               Send send, const SharedVoiceInputOptions& options)
    : m_source(std::move(source)), m_packetizer(std::move(packetizer)), m_authorization(authorization),
      m_session(session), m_send(std::move(send)), m_gain(options), m_framesPerPoll(options.MaximumFramesPerPoll) {
    m_thread = std::thread(&SharedVoiceCapturePump::Run, this);
}

SharedVoiceCapturePump::~SharedVoiceCapturePump() {
    Stop();
    m_thread.join();
}

void SharedVoiceCapturePump::Stop() {
    {
        std::lock_guard lock(m_gate);
        m_isStopping = true;
    }
    m_wake.notify_one();
}

void SharedVoiceCapturePump::SetOptions(const SharedVoiceInputOptions& options) {
    options.Validate();
    std::lock_guard lock(m_gate);
    m_newOptions = options;
}

void SharedVoiceCapturePump::Run() {
    try {
        std::optional<Moment> refusedSince;
        for (std::unique_lock lock(m_gate); !m_isStopping; m_wake.wait_for(lock, Pause)) {
            if (const auto options = std::exchange(m_newOptions, std::nullopt)) {
                m_gain.SetOptions(*options);
                m_framesPerPoll = options->MaximumFramesPerPoll;
            }
            lock.unlock();
            if (!m_authorization.IsCurrentSession(m_session))
                break;
            const bool isGranted = m_authorization.IsGrantedFor(m_session);
            if (isGranted)
                refusedSince.reset();
            else if (!refusedSince)
                refusedSince = Time::Steady();
            else if (Time::Steady() - *refusedSince >= LongestDelay)
                Discard();
            if (isGranted ? !ReadWaiting() : !m_source->IsRunning()) {
                m_authorization.Seal(m_session);
                m_lastError = "MicrophoneCaptureStopped";
                break;
            }
            lock.lock();
        }
    } catch (...) {
        Log::CurrentError("Voice");
        m_authorization.Seal(m_session);
        m_lastError = "MicrophoneWorkerFailed";
    }
    m_peak = m_rms = 0;
    m_isCompleted = true;
}

bool SharedVoiceCapturePump::ReadWaiting() {
    if (m_pendingFrames > 0)
        Submit(m_pending, std::exchange(m_pendingFrames, 0), m_pendingCreated);
    for (int left = m_framesPerPoll; left > 0 && m_pendingFrames == 0; --left) {
        const Moment created = Time::Steady();
        switch (m_source->Read(m_frame)) {
        case ISharedVoiceCaptureSource::Result::Frame: break;
        case ISharedVoiceCaptureSource::Result::NothingYet: return true;
        case ISharedVoiceCaptureSource::Result::Gap: m_packetizer->ResetPending(); return true;
        case ISharedVoiceCaptureSource::Result::Ended: return false;
        }
        m_gain.Process(m_frame);
        m_peak = m_gain.Peak();
        m_rms = m_gain.Rms();
        m_packetizer->Push(m_frame, !m_smartSend || m_gain.Peak() >= QuietestSpeech,
                           [this, &created](QByteArrayView payload, int frames) { Submit(payload, frames, created); });
        if (Time::Steady() - created >= LongestDelay) {
            Discard();
            return true;
        }
    }
    return true;
}

void SharedVoiceCapturePump::Submit(QByteArrayView payload, int frames, Moment created) {
    const auto send = [&] { m_send(payload, frames, created); };
    if (m_authorization.Submit(m_session, created + LongestDelay, std::ref(send)) ||
        Time::Steady() - created >= LongestDelay)
        return;
    if (payload.data() != m_pending.data())
        m_pending.assign(payload.begin(), payload.end());
    m_pendingFrames = frames;
    m_pendingCreated = created;
}

void SharedVoiceCapturePump::Discard() {
    m_source->DiscardPending();
    m_packetizer->ResetPending();
    m_pendingFrames = 0;
    m_peak = m_rms = 0;
}

} // namespace Dravelin
