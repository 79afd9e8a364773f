#pragma once

#include "core/Cancellation.h"
#include "core/Log.h"
#include "core/MainThread.h"

#include <QCoroTask>

#include <coroutine>
#include <optional>
#include <utility>
#include <variant>

namespace Dravelin {

/// Runs at once up to its first real wait, resumes on the main thread, and may be awaited once. Take arguments by
/// value. What started it may be gone after a wait: a component's task waits in a `Scope`, which sees to that.
template <class T = void>
using Task = QCoro::Task<T>;

/// The value of a completion that has nothing to tell. A Task cannot carry std::monostate.
struct Done {};

/// A result that is set once, from any thread; the first setter wins. Copies share it, and any number of tasks may
/// `co_await` it: they resume through the main-thread queue, never inside the setter's call.
template <class T = Done>
class Completion {
public:
    bool TrySet(T value = {}) const {
        return Finish([&] { m_state->value.emplace(std::move(value)); });
    }
    bool TryFail(std::exception_ptr error) const {
        return Finish([&] { m_state->error = std::move(error); });
    }
    bool TryCancel() const { return TryFail(std::make_exception_ptr(OperationCancelled())); }

    bool IsDone() const {
        std::lock_guard lock(m_state->mutex);
        return m_state->IsDone();
    }

    /// The value, or the error thrown. Only when IsDone(). A value that cannot be copied goes to the first who asks.
    T Result() const {
        if (m_state->error)
            std::rethrow_exception(m_state->error);
        if constexpr (std::is_copy_constructible_v<T>)
            return *m_state->value;
        else
            return std::move(*m_state->value);
    }

    /// Runs `action` on the main thread once this is done, never inside this call.
    void Then(Action action) const {
        std::lock_guard lock(m_state->mutex);
        if (m_state->IsDone())
            MainThread::Post(std::move(action));
        else
            m_state->waiting.push_back(std::move(action));
    }

    bool await_ready() const { return IsDone(); }
    void await_suspend(std::coroutine_handle<> waiter) const {
        Then([waiter] { waiter.resume(); });
    }
    T await_resume() const { return Result(); }

private:
    struct State {
        bool IsDone() const { return value || error; }

        std::mutex mutex;
        std::optional<T> value;
        std::exception_ptr error;
        std::vector<Action> waiting;
    };

    template <class Store>
    bool Finish(Store store) const {
        const std::shared_ptr<State> state = m_state;
        std::lock_guard lock(state->mutex);
        if (state->IsDone())
            return false;
        store();
        for (Action& action : std::exchange(state->waiting, {}))
            MainThread::Post(std::move(action));
        return true;
    }

    std::shared_ptr<State> m_state = std::make_shared<State>();
};

/// Lets a task run on that nobody waits for. Its error is logged; a cancellation is not.
template <class T>
void Forget(Task<T> task) {
    [](Task<T> running) -> Task<> {
        try {
            co_await running;
        } catch (const OperationCancelled&) {
        } catch (...) {
            Log::CurrentError("task");
        }
    }(std::move(task));
}

template <class T>
using CompletionOf = Completion<std::conditional_t<std::is_void_v<T>, Done, T>>;

/// The task's outcome in a form that can be polled, or awaited by many.
template <class T>
CompletionOf<T> Share(Task<T> task) {
    CompletionOf<T> outcome;
    [](Task<T> running, CompletionOf<T> into) -> Task<> {
        try {
            if constexpr (std::is_void_v<T>) {
                co_await running;
                into.TrySet();
            } else {
                into.TrySet(co_await std::move(running));
            }
        } catch (...) {
            into.TryFail(std::current_exception());
        }
    }(std::move(task), outcome);
    return outcome;
}

/// `co_await WaitOrCancel(shared, token)` waits for `shared`, but gives up with OperationCancelled once `token` is
/// cancelled. The work itself goes on.
template <class T>
class WaitOrCancel {
public:
    WaitOrCancel(Completion<T> shared, CancellationToken token)
        : m_shared(std::move(shared)), m_token(std::move(token)) {}

    bool await_ready() const { return m_token.stop_requested() || m_shared.IsDone(); }
    void await_suspend(std::coroutine_handle<> waiter) {
        // Either end may come while the other is already queued.
        const Action resume = [waiting = std::make_shared<std::coroutine_handle<>>(waiter)] {
            if (const auto handle = std::exchange(*waiting, nullptr))
                handle.resume();
        };
        m_onCancel.emplace(m_token, [resume] { MainThread::Post(resume); });
        m_shared.Then(resume);
    }
    T await_resume() const {
        ThrowIfCancelled(m_token);
        return m_shared.Result();
    }

private:
    const Completion<T> m_shared;
    const CancellationToken m_token;
    std::optional<CancellationRegistration> m_onCancel;
};

/// Resumes on the main thread's next pass.
Task<> Yield();

/// Waits for seconds of Time::Real(). Throws OperationCancelled when the token is cancelled or the stage closes.
Task<> Delay(double seconds, CancellationToken token = {});

namespace Detail {
void StartInPool(Action work);
/// Cancels every Delay and waits for the pool; the stage does this as it closes.
void EndTasks();
} // namespace Detail

/// Runs `work` on the thread pool. Await the outcome to go on on the main thread.
template <class Work, class T = std::invoke_result_t<Work>>
CompletionOf<T> RunInBackground(Work work) {
    CompletionOf<T> outcome;
    Detail::StartInPool([work = std::move(work), outcome]() mutable {
        try {
            if constexpr (std::is_void_v<T>) {
                work();
                outcome.TrySet();
            } else {
                outcome.TrySet(work());
            }
        } catch (...) {
            outcome.TryFail(std::current_exception());
        }
    });
    return outcome;
}

} // namespace Dravelin
