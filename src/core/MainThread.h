#pragma once

#include <deque>
#include <functional>
#include <mutex>

namespace Dravelin {

using Action = std::function<void()>;

/// Actions that any thread may add and one thread runs, in order. Each is taken out under the lock and run outside it,
/// so an action may add another or empty the queue. An error ends only the action it leaves.
class ActionQueue {
public:
    /// Returns whether the queue was empty.
    bool Add(Action action);
    /// Runs those that wait now; what they add waits for the next call.
    void RunWaiting();
    void RunUntilEmpty();
    void Clear();
    size_t Size() const;

private:
    bool RunOne();

    mutable std::mutex m_mutex;
    std::deque<Action> m_actions;
};

namespace MainThread {
bool IsCurrent();
/// From any thread: runs `action` on the main thread's next pass, never inside this call.
void Post(Action action);
/// Runs what was posted so far and tells whether there was anything. The event loop does this by itself.
bool RunPosted();

/// For tests: from now on what other threads post waits for `RunArrivals`, and so never lands in a frame by chance.
void HoldArrivals();
/// As `RunPosted`, with what was held back.
bool RunArrivals();
} // namespace MainThread

/// Held while another thread works on something whose result it will post. Tests hold their clock still meanwhile,
/// so that a busy machine never looks like a time-out. Release it after the result is posted.
class BackgroundWork {
public:
    BackgroundWork();
    BackgroundWork(const BackgroundWork&) : BackgroundWork() {}
    BackgroundWork& operator=(const BackgroundWork&) = default;
    ~BackgroundWork();

    /// A result that is posted but held back counts too.
    static bool Any();
};

} // namespace Dravelin
