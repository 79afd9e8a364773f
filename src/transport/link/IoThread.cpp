#include "transport/link/IoThread.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QSocketNotifier>

#include <sys/eventfd.h>
#include <unistd.h>

#include <thread>

namespace Dravelin::IoThread {
namespace {

thread_local QEventLoop* runningLoop = nullptr;

/// Woken through a descriptor and fed under a plain mutex, which the thread sanitizer can follow; Qt's queued calls it
/// cannot.
class Worker {
public:
    ~Worker() {
        Post([] { runningLoop->quit(); });
        m_thread.join();
        close(m_wake);
    }

    void Post(Action action) {
        if (m_actions.Add(std::move(action)))
            eventfd_write(m_wake, 1);
    }

private:
    void Run() {
        QEventLoop loop;
        runningLoop = &loop;
        QSocketNotifier notifier(m_wake, QSocketNotifier::Read);
        QObject::connect(&notifier, &QSocketNotifier::activated, [this] {
            eventfd_t count = 0;
            eventfd_read(m_wake, &count);
            m_actions.RunUntilEmpty();
        });
        loop.exec();
    }

    ActionQueue m_actions;
    const int m_wake = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    std::thread m_thread{&Worker::Run, this};
};

std::unique_ptr<Worker> worker;

} // namespace

void Post(Action action) {
    if (!worker) {
        worker = std::make_unique<Worker>();
        qAddPostRoutine([] { worker.reset(); });
    }
    worker->Post(std::move(action));
}

QObject* Context() {
    return runningLoop;
}

} // namespace Dravelin::IoThread
