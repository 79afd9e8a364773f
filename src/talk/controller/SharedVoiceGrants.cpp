/*
 * Decides when a session request may go out: Want records a wish, TakeDue turns it into a request
 * no sooner than a second after the last and starts the wait that TakeOverdue checks, and the list
 * of used ids outlives Settle and StartAfresh.
 */
#include "talk/controller/SharedVoiceGrants.h"

#include "core/Time.h"

namespace Dravelin::ClientVoice {
namespace {
constexpr qsizetype MostRemembered = 64;
} // namespace

void SharedVoiceGrants::Want(bool renew) {
    // A renewal sticks: Want(true) followed by Want(false) still asks for a renewal.
    m_wanted = m_wanted.value_or(false) || renew;
}

std::optional<bool> SharedVoiceGrants::TakeDue() {
    if (!m_wanted || Time::Real() < m_nextRequest)
        return std::nullopt;
    // Every request restarts the wait, whereas Expect leaves a running one alone.
    m_expectedSince = Time::Real();
    m_nextRequest = Time::Real() + SecondsBetweenRequests;
    return std::exchange(m_wanted, std::nullopt);
}

void SharedVoiceGrants::Expect() {
    if (!m_expectedSince)
        m_expectedSince = Time::Real();
}

bool SharedVoiceGrants::TakeOverdue() {
    if (!m_expectedSince || Time::Real() - *m_expectedSince <= LongestWait)
        return false;
    m_expectedSince.reset();
    return true;
}

void SharedVoiceGrants::Settle() {
    m_wanted.reset();
    m_expectedSince.reset();
}

void SharedVoiceGrants::StartAfresh() {
    Settle();
    m_nextRequest = 0;
}

void SharedVoiceGrants::MarkUsed(const SharedVoiceSession& session) {
    const QString id = IdOf(session);
    if (m_used.contains(id))
        return;
    m_used.append(id);
    if (m_used.size() > MostRemembered)
        m_used.removeFirst();
}

} // namespace Dravelin::ClientVoice
