#include "voice/capture/SharedVoiceCaptureAuthorization.h"

#include "core/Time.h"

#include <atomic>
#include <mutex>

namespace Dravelin {

struct SharedVoiceCaptureAuthorization::State {
    mutable std::mutex gate;
    int holds = 0;
    bool isSealed = false;
    quint64 session = 0;
    /// Zero while there is no right.
    std::atomic<std::chrono::nanoseconds> expires{};

    bool IsGranted() const { return Time::Steady() < expires.load(); }
    void Revoke() { expires = std::chrono::nanoseconds::zero(); }
    void Seal() {
        isSealed = true;
        Revoke();
    }
};

SharedVoiceCaptureAuthorization::SharedVoiceCaptureAuthorization() : m_state(std::make_shared<State>()) {}

std::shared_ptr<void> SharedVoiceCaptureAuthorization::Hold() {
    std::lock_guard lock(m_state->gate);
    ++m_state->holds;
    m_state->Revoke();
    return {m_state.get(), [state = m_state](void*) {
                std::lock_guard lock(state->gate);
                --state->holds;
            }};
}

quint64 SharedVoiceCaptureAuthorization::BeginSession() {
    std::lock_guard lock(m_state->gate);
    m_state->isSealed = false;
    m_state->Revoke();
    return ++m_state->session;
}

void SharedVoiceCaptureAuthorization::Renew() {
    std::lock_guard lock(m_state->gate);
    if (!m_state->isSealed && m_state->holds == 0)
        m_state->expires = Time::Steady() + Lease;
}

void SharedVoiceCaptureAuthorization::Seal() {
    std::lock_guard lock(m_state->gate);
    m_state->Seal();
}

void SharedVoiceCaptureAuthorization::Seal(quint64 expectedSession) {
    std::lock_guard lock(m_state->gate);
    if (m_state->session == expectedSession)
        m_state->Seal();
}

bool SharedVoiceCaptureAuthorization::IsCurrentSession(quint64 expectedSession) const {
    std::lock_guard lock(m_state->gate);
    return m_state->session == expectedSession;
}

bool SharedVoiceCaptureAuthorization::IsGrantedFor(quint64 expectedSession) const {
    std::lock_guard lock(m_state->gate);
    return m_state->session == expectedSession && m_state->IsGranted();
}

bool SharedVoiceCaptureAuthorization::IsGrantedFast() const {
    return m_state->IsGranted();
}

bool SharedVoiceCaptureAuthorization::Submit(quint64 expectedSession, std::chrono::nanoseconds deadline,
                                             const std::function<void()>& send) {
    std::lock_guard lock(m_state->gate);
    if (m_state->session != expectedSession || !m_state->IsGranted() || Time::Steady() >= deadline)
        return false;
    send();
    return true;
}

bool SharedVoiceCaptureAuthorization::RunUnlessHeld(const std::function<void()>& send) {
    std::lock_guard lock(m_state->gate);
    if (m_state->holds > 0)
        return false;
    send();
    return true;
}

} // namespace Dravelin
