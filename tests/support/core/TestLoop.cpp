#include "tests/support/core/TestLoop.h"

#include "core/Time.h"
#include "tests/support/core/ClientWork.h"

#include <QCoreApplication>
#include <QDeadlineTimer>

namespace Dravelin {

namespace {

/// Only a test that is about to fail waits this long. Downloading all the art is one wait, which can take an overloaded
/// machine more than a minute.
constexpr std::chrono::minutes Patience{3};

/// Returns as soon as a socket or another thread has something, or after a millisecond.
void ServeEvents() {
    QTimer limit;
    limit.setTimerType(Qt::PreciseTimer);
    limit.start(1);
    QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    const ClientWork work;
    MainThread::RunArrivals();
}

} // namespace

void TestLoop::Step(double seconds) {
    QCoreApplication::processEvents();
    Time::Skip(seconds);
    MainThread::RunPosted();
    Time::Advance(seconds);
}

void TestLoop::Frames(int count) {
    for (; count > 0; --count)
        Step(FrameSeconds);
}

void TestLoop::Advance(double seconds, double step) {
    // Added up, frames may fall short of the whole time, and what is due at its end would wait for one more. This makes
    // up for it.
    double surplus = 1e-9;
    for (; seconds > 1e-9; seconds -= step)
        Step(std::min(seconds, step) + std::exchange(surplus, 0));
}

bool TestLoop::WaitFor(const std::function<bool()>& condition) {
    for (const QDeadlineTimer deadline(Patience); !condition(); Step(0)) {
        if (deadline.hasExpired())
            return false;
        ServeEvents();
    }
    return true;
}

bool TestLoop::RunUntil(const std::function<bool()>& condition, double limitSeconds) {
    for (const double end = Time::Real() + limitSeconds; !condition(); ServeEvents()) {
        if (Time::Real() >= end || !WaitFor([&] { return !BackgroundWork::Any() || condition(); }))
            return false;
        if (!MainThread::RunArrivals() && condition())
            break;
        Step(FrameSeconds);
    }
    return true;
}

} // namespace Dravelin
