#include "core/MainThread.h"

#include "core/Log.h"
#include "core/Rest.h"

#include <QCoreApplication>
#include <QSocketNotifier>

#include <atomic>
#include <sys/eventfd.h>
#include <thread>

namespace Dravelin {

bool ActionQueue::Add(Action action) {
    std::lock_guard lock(m_mutex);
    m_actions.push_back(std::move(action));
    return m_actions.size() == 1;
}

bool ActionQueue::RunOne() {
    Action action;
    {
        std::lock_guard lock(m_mutex);
        if (m_actions.empty())
            return false;
        action = std::move(m_actions.front());
        m_actions.pop_front();
    }
    if (action)
        RunGuarded("queued action", action);
    return true;
}

void ActionQueue::RunWaiting() {
    for (size_t left = Size(); left > 0 && RunOne(); --left) {
    }
}

void ActionQueue::RunUntilEmpty() {
    while (RunOne()) {
    }
}

void ActionQueue::Clear() {
    // Declared first, so that what the actions hold is released outside the lock.
    std::deque<Action> dropped;
    std::lock_guard lock(m_mutex);
    dropped.swap(m_actions);
}

size_t ActionQueue::Size() const {
    std::lock_guard lock(m_mutex);
    return m_actions.size();
}

namespace {

const std::thread::id mainThread = std::this_thread::get_id();
ActionQueue posted;
ActionQueue heldArrivals;
std::atomic<bool> holdsArrivals = false;
std::atomic<int> backgroundWork = 0;

/// For what an action begins. What it draws or moves keeps the frames awake for longer.
constexpr double AwakeAfterPost = 0.1;

// The event loop is woken through a descriptor, which the thread sanitizer can follow; Qt's queued calls it cannot.
const int wakeUp = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);

void ListenForPosts() {
    auto* notifier = new QSocketNotifier(wakeUp, QSocketNotifier::Read, QCoreApplication::instance());
    QObject::connect(notifier, &QSocketNotifier::activated, notifier, [] {
        eventfd_t count;
        eventfd_read(wakeUp, &count);
        Rest::PutOff(AwakeAfterPost);
        MainThread::RunPosted();
    });
}

} // namespace

Q_COREAPP_STARTUP_FUNCTION(ListenForPosts)

bool MainThread::IsCurrent() {
    return std::this_thread::get_id() == mainThread;
}

void MainThread::Post(Action action) {
    ActionQueue& queue = holdsArrivals && !IsCurrent() ? heldArrivals : posted;
    if (queue.Add(std::move(action)))
        eventfd_write(wakeUp, 1);
}

bool MainThread::RunPosted() {
    if (posted.Size() == 0)
        return false;
    posted.RunWaiting();
    if (posted.Size() > 0)
        eventfd_write(wakeUp, 1);
    return true;
}

void MainThread::HoldArrivals() {
    holdsArrivals = true;
}

bool MainThread::RunArrivals() {
    const bool hadPosted = RunPosted();
    const bool hasArrivals = heldArrivals.Size() > 0;
    heldArrivals.RunWaiting();
    return hadPosted || hasArrivals;
}

BackgroundWork::BackgroundWork() {
    ++backgroundWork;
}

BackgroundWork::~BackgroundWork() {
    --backgroundWork;
}

bool BackgroundWork::Any() {
    return backgroundWork > 0 || heldArrivals.Size() > 0;
}

} // namespace Dravelin
