#pragma once

#include "core/Time.h"

namespace Dravelin {

/// Lets something happen at most once in so many seconds of real time.
class Throttle {
public:
    explicit constexpr Throttle(double seconds) : m_seconds(seconds) {}

    /// True when it may happen now; the pause then begins.
    bool Pass() {
        if (Time::Real() < m_next)
            return false;
        Pause();
        return true;
    }
    void Pause() { m_next = Time::Real() + m_seconds; }

private:
    double m_seconds;
    double m_next = 0;
};

} // namespace Dravelin
