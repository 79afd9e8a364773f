#pragma once

#include "core/Time.h"

#include <algorithm>
#include <cmath>
#include <deque>

namespace Dravelin::Assistant {

/// Lets so many requests pass in any window of so many seconds, and none while the service has blocked them. In whole
/// milliseconds, since the player is told whole seconds.
class RateLimit {
public:
    void SetLimits(int requests, int windowSeconds) {
        m_requests = size_t(requests);
        m_window = windowSeconds * 1000LL;
    }

    /// Takes a place, free or not.
    void Count() { m_times.push_back(Now()); }

    /// 0 when the request may be sent, which takes a place; otherwise how long it must wait.
    qint64 Reserve() {
        const qint64 now = Now();
        while (!m_times.empty() && now - m_times.front() >= m_window)
            m_times.pop_front();
        qint64 wait = m_blockedUntil - now;
        if (m_times.size() >= m_requests)
            wait = std::max(wait, m_times.front() + m_window - now);
        if (wait > 0)
            return wait;
        m_times.push_back(now);
        return 0;
    }

    /// A shorter block never ends a longer one.
    void Block(int seconds) {
        m_blockedUntil = std::max(m_blockedUntil, Now() + std::clamp(seconds, 1, 3600) * 1000LL);
    }
    /// What is left of the block, in milliseconds.
    qint64 Blocked() const { return std::max(0LL, m_blockedUntil - Now()); }

private:
    static qint64 Now() { return std::llround(Time::Real() * 1000); }

    size_t m_requests = 1;
    qint64 m_window = 0;
    std::deque<qint64> m_times;
    qint64 m_blockedUntil = 0;
};

} // namespace Dravelin::Assistant
