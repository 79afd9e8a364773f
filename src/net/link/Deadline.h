#pragma once

#include "engine/Time.h"

#include <optional>

namespace Dravelin {

/// The time limit of an answer that a server owes. Main thread only.
class Deadline {
public:
    static constexpr double Seconds = 15;

    void Start(Action missed) {
        m_awaited.emplace();
        m_timer.Start(Seconds, [this, missed = std::move(missed)] {
            m_awaited.reset();
            missed();
        });
    }

    void Stop() {
        m_timer.Stop();
        m_awaited.reset();
    }

    bool IsRunning() const { return m_awaited.has_value(); }

private:
    Timer m_timer;
    std::optional<BackgroundWork> m_awaited;
};

} // namespace Dravelin
