#pragma once

#include "core/MainThread.h"

#include <QDateTime>
#include <QElapsedTimer>
#include <QTimer>

#include <chrono>
#include <memory>

namespace Dravelin {

/// The one clock of the process, in seconds. It moves only in Advance, so tests steer it; any thread may read it.
namespace Time {
/// Real time since start.
double Real();
/// Game time since start: the sum of all Delta().
double Now();
/// The length of this frame in game time: scaled, and at most a third of a second before that.
double Delta();
double UnscaledDelta();
qint64 Frame();
/// The wall clock, ahead by what Skip has added.
QDateTime UtcNow();
/// Real time since start for threads that must not depend on the frames: it goes on while the main thread stands still.
/// Without a Ticker, which is to say in tests, it is Real().
std::chrono::nanoseconds Steady();
/// How far the wall clock has gone ahead of real time, from some beginning: it changes when the device's clock is set,
/// and while the device sleeps.
double ClockLead();
void SetScale(double scale);

/// Begins the next frame and fires the timers that are due. Called by whoever drives the process.
void Advance(double seconds);
/// Puts the wall clock ahead, as a test does along with Advance.
void Skip(double seconds);
} // namespace Time

/// Runs an action once, after some seconds of Time::Real(). Starting again, stopping or destroying the timer drops
/// what was waiting; its action may do any of these. Main thread only.
class Timer {
public:
    Timer() = default;
    Timer(Timer&&) = default;
    Timer& operator=(Timer&&) = default;

    void Start(double seconds, Action action);
    void Stop() { m_action.reset(); }
    bool IsRunning() const { return m_action && *m_action; }

private:
    std::shared_ptr<Action> m_action;
};

/// Drives a process from the wall clock: calls `tick` with the seconds since its last call.
class Ticker {
public:
    explicit Ticker(std::function<void(double)> tick = Time::Advance);
    /// Zero or less means the default, 60.
    void SetRate(int ticksPerSecond);

private:
    QTimer m_timer;
    QElapsedTimer m_sinceLast;
};

} // namespace Dravelin
