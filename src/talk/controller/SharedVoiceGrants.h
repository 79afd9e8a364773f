#pragma once

#include "voice/wire/SharedVoiceSession.h"

#include <QStringList>

namespace Dravelin::ClientVoice {

/// When to ask the room for a voice session, and which sessions were used already.
class SharedVoiceGrants {
public:
    static constexpr double SecondsBetweenRequests = 1;
    static constexpr double LongestWait = 8;

    /// Asks for a session, or for a new one in place of an earlier.
    void Want(bool renew);
    /// Whether a request is due, and for a renewal. Wishes that come too soon after a request become one.
    std::optional<bool> TakeDue();
    /// From now on, unless already, there must be a session within the LongestWait.
    void Expect();
    /// True once, when the room took too long.
    bool TakeOverdue();
    /// A session is there, or none is wanted any more.
    void Settle();
    /// Settles, and lets the next request go out without a wait.
    void StartAfresh();

    bool WasUsed(const SharedVoiceSession& session) const { return m_used.contains(IdOf(session)); }
    bool WereAnyUsed() const { return !m_used.isEmpty(); }
    void MarkUsed(const SharedVoiceSession& session);

private:
    static QString IdOf(const SharedVoiceSession& session) { return session.roomEpoch + u'/' + session.sessionId; }

    /// Whether the session that is wanted replaces another.
    std::optional<bool> m_wanted;
    std::optional<double> m_expectedSince;
    double m_nextRequest = 0;
    /// The sessions that were used last, the oldest first.
    QStringList m_used;
};

} // namespace Dravelin::ClientVoice
