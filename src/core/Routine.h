#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Dravelin {

/// What a routine waits for; made by the functions below.
struct RoutineWait {
    enum class Kind { NextFrame, EndOfFrame, GameTime, RealTime, Condition };

    Kind kind = Kind::NextFrame;
    double until = 0;
    std::function<bool()> condition;
};

RoutineWait NextFrame();
/// After this frame's late hooks and layout.
RoutineWait EndOfFrame();
RoutineWait Seconds(double gameSeconds);
RoutineWait RealSeconds(double seconds);
/// Asked at once, and then once a frame.
RoutineWait Until(std::function<bool()> condition);

/// A coroutine that frames advance. It does nothing until Component::StartRoutine runs it or another routine awaits
/// it, and can await only a RoutineWait or a Routine. Stopping it destroys its locals, which is its clean-up.
/// Write it as a member function with arguments by value: a lambda's captures do not outlive the first wait.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    struct promise_type {
        struct Pause : std::suspend_always {
            bool ready;
            bool await_ready() const noexcept { return ready; }
        };
        struct Call : std::suspend_always {
            promise_type& caller;
            void await_resume() const;
        };

        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }
        Pause await_transform(RoutineWait next);
        Call await_transform(Routine inner);

        RoutineWait wait;
        Handle called;
        std::exception_ptr error;
    };

    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, {})) {}
    ~Routine() {
        if (m_handle)
            m_handle.destroy();
    }

private:
    friend class RoutineRun;
    explicit Routine(Handle handle) : m_handle(handle) {}

    Handle m_handle;
};

class RoutineRun;

/// Names a started routine. An empty or finished one is not running, and stopping it does nothing.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RoutineRun> run) : m_run(std::move(run)) {}

    bool IsRunning() const;
    /// A routine that stops itself goes on to its next wait, and ends there.
    void Stop() const;

private:
    std::weak_ptr<RoutineRun> m_run;
};

namespace Detail {
/// Enters the routine in its owner's list before the first step, which may already hide the owner.
RoutineHandle StartRoutine(Routine routine, std::vector<RoutineHandle>& owned);
void AdvanceRoutines();
void AdvanceEndOfFrameRoutines();
} // namespace Detail

} // namespace Dravelin
