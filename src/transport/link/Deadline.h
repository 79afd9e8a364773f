#pragma once

#include "core/Time.h"

#include <optional>

namespace Dravelin {

/// The time limit of an answer that a server owes. Main thread only.
class Deadline {
public:
    static constexpr double Seconds = 15;

    /// An answer that the server gives at once counts as background work, so a steered clock stands still for it. One
    /// that the server gives in its own time must not: that time would never come.
    enum class Answer { AtOnce, InItsOwnTime };

    void Start(Action missed, Answer answer = Answer::AtOnce, double seconds = Seconds) {
        m_awaited = answer == Answer::AtOnce ? std::optional(BackgroundWork()) : std::nullopt;
        m_timer.Start(seconds, [this, missed = std::move(missed)] {
            m_awaited.reset();
            missed();
        });
    }

    void Stop() {
        m_timer.Stop();
        m_awaited.reset();
    }

    bool IsRunning() const { return m_timer.IsRunning(); }

private:
    Timer m_timer;
    std::optional<BackgroundWork> m_awaited;
};

} // namespace Dravelin
