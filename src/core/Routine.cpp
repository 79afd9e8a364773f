#include "core/Routine.h"

#include "core/Log.h"
#include "core/Rest.h"
#include "core/Time.h"

#include <vector>

namespace Dravelin {

using Kind = RoutineWait::Kind;

RoutineWait NextFrame() {
    return {Kind::NextFrame};
}

RoutineWait EndOfFrame() {
    return {Kind::EndOfFrame};
}

RoutineWait Seconds(double gameSeconds) {
    return {Kind::GameTime, Time::Now() + gameSeconds};
}

RoutineWait RealSeconds(double seconds) {
    return {Kind::RealTime, Time::Real() + seconds};
}

RoutineWait Until(std::function<bool()> condition) {
    return {Kind::Condition, 0, std::move(condition)};
}

Routine::promise_type::Pause Routine::promise_type::await_transform(RoutineWait next) {
    wait = std::move(next);
    return {{}, wait.kind == Kind::Condition && wait.condition()};
}

Routine::promise_type::Call Routine::promise_type::await_transform(Routine inner) {
    called = std::exchange(inner.m_handle, {});
    return {{}, *this};
}

void Routine::promise_type::Call::await_resume() const {
    if (caller.error)
        std::rethrow_exception(std::exchange(caller.error, {}));
}

/// A routine that waits for its time needs no frames until then, and every one shortly before, so that it goes on in
/// time. This is longer than a frame while the client rests.
static constexpr double SecondsAhead = 0.25;

/// A started routine: the stack of it and the routines it is waiting in, the innermost last.
class RoutineRun {
public:
    explicit RoutineRun(Routine routine) : m_stack{std::exchange(routine.m_handle, {})} {}
    ~RoutineRun() { Unwind(); }

    bool IsRunning() const { return !m_stopped && !m_stack.empty(); }

    bool NeedsFrames() const {
        const RoutineWait& wait = m_stack.back().promise().wait;
        switch (wait.kind) {
        case Kind::GameTime: return wait.until - Time::Now() < SecondsAhead;
        case Kind::RealTime: return wait.until - Time::Real() < SecondsAhead;
        default: return true;
        }
    }

    void Stop() {
        m_stopped = true;
        if (!m_stepping)
            Unwind();
    }

    void StepIfDue(bool endOfFrame) {
        if (!IsRunning() || m_stepping)
            return;
        m_stepping = true;
        bool due = false;
        try {
            due = IsDue(endOfFrame);
        } catch (...) {
            Log::CurrentError("routine");
            m_stopped = true;
        }
        m_stepping = false;
        if (m_stopped)
            Unwind();
        else if (due)
            Step();
    }

    void Step() {
        m_stepping = true;
        while (IsRunning() && ResumeInnermost()) {
        }
        m_stepping = false;
        m_lastFrame = Time::Frame();
        if (m_stopped)
            Unwind();
    }

private:
    bool IsDue(bool endOfFrame) const {
        const RoutineWait& wait = m_stack.back().promise().wait;
        if (endOfFrame || wait.kind == Kind::EndOfFrame)
            return endOfFrame && wait.kind == Kind::EndOfFrame;
        if (m_lastFrame == Time::Frame())
            return false;
        switch (wait.kind) {
        case Kind::GameTime: return Time::Now() >= wait.until;
        case Kind::RealTime: return Time::Real() >= wait.until;
        case Kind::Condition: return wait.condition();
        default: return true;
        }
    }

    /// Returns false when it came to a wait.
    bool ResumeInnermost() {
        const Routine::Handle innermost = m_stack.back();
        innermost.resume();
        if (const Routine::Handle called = std::exchange(innermost.promise().called, {})) {
            m_stack.push_back(called);
            return true;
        }
        if (!innermost.done())
            return false;

        const std::exception_ptr error = innermost.promise().error;
        m_stack.pop_back();
        innermost.destroy();
        if (!m_stack.empty())
            m_stack.back().promise().error = error;
        else if (error)
            RunGuarded("routine", [&] { std::rethrow_exception(error); });
        return true;
    }

    void Unwind() {
        for (std::vector<Routine::Handle> stack = std::exchange(m_stack, {}); !stack.empty(); stack.pop_back())
            stack.back().destroy();
    }

    std::vector<Routine::Handle> m_stack;
    qint64 m_lastFrame = 0;
    bool m_stepping = false;
    bool m_stopped = false;
};

namespace {

std::vector<std::shared_ptr<RoutineRun>> runs;

void Advance(bool endOfFrame) {
    // By index, and only those there now: a step may start others.
    for (size_t index = 0, count = runs.size(); index < count; ++index)
        runs[index]->StepIfDue(endOfFrame);
    std::erase_if(runs, [](const auto& run) { return !run->IsRunning(); });
    if (std::ranges::any_of(runs, &RoutineRun::NeedsFrames, [](const auto& run) -> const RoutineRun& { return *run; }))
        Rest::PutOff(SecondsAhead);
}

} // namespace

bool RoutineHandle::IsRunning() const {
    const std::shared_ptr<RoutineRun> run = m_run.lock();
    return run && run->IsRunning();
}

void RoutineHandle::Stop() const {
    if (const std::shared_ptr<RoutineRun> run = m_run.lock())
        run->Stop();
}

RoutineHandle Detail::StartRoutine(Routine routine, std::vector<RoutineHandle>& owned) {
    const auto run = std::make_shared<RoutineRun>(std::move(routine));
    runs.push_back(run);
    std::erase_if(owned, [](const RoutineHandle& handle) { return !handle.IsRunning(); });
    owned.emplace_back(run);
    run->Step();
    return RoutineHandle(run);
}

void Detail::AdvanceRoutines() {
    Advance(false);
}

void Detail::AdvanceEndOfFrameRoutines() {
    Advance(true);
}

} // namespace Dravelin
