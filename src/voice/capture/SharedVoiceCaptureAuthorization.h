#pragma once

#include <QtGlobal>

#include <chrono>
#include <functional>
#include <memory>

namespace Dravelin {

/// The right to send what the microphone records. The main thread renews it with every frame; it lapses soon after the
/// last renewal, and does not count while a message that may take it is on its way. Any thread may ask.
class SharedVoiceCaptureAuthorization {
public:
    static constexpr std::chrono::milliseconds Lease{500};

    SharedVoiceCaptureAuthorization();

    /// Takes the right away until the hold is released and the right renewed. Returns once a Submit under way has
    /// ended.
    [[nodiscard]] std::shared_ptr<void> Hold();

    /// Begins a recording, which alone can lift a seal. Gives its number.
    quint64 BeginSession();
    /// Gives the right for the length of a Lease, unless there is a hold or a seal.
    void Renew();
    /// Takes the right away until the next recording begins.
    void Seal();
    /// Takes the right away until the next recording begins, if `expectedSession` still goes on.
    void Seal(quint64 expectedSession);

    bool IsCurrentSession(quint64 expectedSession) const;
    bool IsGrantedFor(quint64 expectedSession) const;
    /// Without the lock, for whoever must not wait.
    bool IsGrantedFast() const;

    /// Calls `send` if that recording may send before `deadline`, and keeps the right from being taken meanwhile.
    bool Submit(quint64 expectedSession, std::chrono::nanoseconds deadline, const std::function<void()>& send);
    /// For what needs no lease: calls `send` unless there is a hold, and keeps one from beginning meanwhile.
    bool RunUnlessHeld(const std::function<void()>& send);

private:
    struct State;

    /// Shared with the holds, which may outlive this.
    std::shared_ptr<State> m_state;
};

} // namespace Dravelin
