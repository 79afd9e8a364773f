#pragma once

#include "core/Task.h"

namespace Dravelin {

/// Lets a test run the client's clock and event loop. The clock moves only when told.
class TestLoop {
public:
    static constexpr double FrameSeconds = 0.02;

    virtual ~TestLoop() = default;

    void Frames(int count = 1);
    /// Lets time pass, in frames of `step` seconds. Nothing from other threads arrives meanwhile.
    void Advance(double seconds, double step = FrameSeconds);
    /// Waits for other threads and sockets while the clock stands still; frames of no length run meanwhile.
    [[nodiscard]] bool WaitFor(const std::function<bool()>& condition);
    /// Lets time pass until the condition holds, holding the clock while there is BackgroundWork.
    [[nodiscard]] bool RunUntil(const std::function<bool()>& condition, double limitSeconds = 60);

    /// Runs until the task ends, and gives its result or throws its error.
    template <class T>
    T Await(Task<T> task) {
        const auto outcome = Share(std::move(task));
        if (!RunUntil([&] { return outcome.IsDone(); }, 600))
            throw std::runtime_error("The task did not end.");
        if constexpr (std::is_void_v<T>)
            outcome.Result();
        else
            return outcome.Result();
    }

protected:
    /// One frame.
    virtual void Step(double seconds);
};

} // namespace Dravelin
