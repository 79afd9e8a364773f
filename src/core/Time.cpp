#include "core/Time.h"

#include "core/Log.h"

#include <atomic>
#include <map>

namespace Dravelin {

namespace {

constexpr double LongestFrame = 1.0 / 3;
constexpr int DefaultRate = 60;

std::atomic<double> realTime = 0;
std::atomic<double> gameTime = 0;
std::atomic<double> delta = 0;
std::atomic<double> unscaledDelta = 0;
std::atomic<double> timeScale = 1;
std::atomic<double> skipped = 0;
std::atomic<qint64> frame = 0;

/// When the wall clock took over from Advance, on the system's steady clock; zero while it has not.
std::atomic<std::chrono::nanoseconds> steadyStart{};

std::multimap<double, std::weak_ptr<Action>> timers;

std::chrono::nanoseconds SystemSteady() {
    return std::chrono::steady_clock::now().time_since_epoch();
}

void FireTimers() {
    // Taken out first: a timer that starts itself anew with no delay fires in the next frame.
    std::vector<std::weak_ptr<Action>> due;
    for (; !timers.empty() && timers.begin()->first <= realTime; timers.erase(timers.begin()))
        due.push_back(std::move(timers.begin()->second));
    for (const std::weak_ptr<Action>& timer : due)
        if (const std::shared_ptr<Action> action = timer.lock())
            RunGuarded("timer", std::exchange(*action, {}));
}

} // namespace

double Time::Real() {
    return realTime;
}

double Time::Now() {
    return gameTime;
}

double Time::Delta() {
    return delta;
}

double Time::UnscaledDelta() {
    return unscaledDelta;
}

qint64 Time::Frame() {
    return frame;
}

QDateTime Time::UtcNow() {
    return QDateTime::currentDateTimeUtc().addMSecs(qRound64(skipped * 1000));
}

std::chrono::nanoseconds Time::Steady() {
    const std::chrono::nanoseconds start = steadyStart;
    return start.count() != 0 ? SystemSteady() - start : std::chrono::microseconds(qRound64(realTime * 1e6));
}

double Time::ClockLead() {
    if (steadyStart.load().count() == 0)
        return skipped - realTime;
    return double(UtcNow().toMSecsSinceEpoch()) / 1000 - std::chrono::duration<double>(Steady()).count();
}

void Time::SetScale(double scale) {
    timeScale = scale;
}

void Time::Advance(double seconds) {
    ++frame;
    unscaledDelta = seconds;
    delta = std::min(seconds, LongestFrame) * timeScale;
    realTime += seconds;
    gameTime += delta;
    FireTimers();
}

void Time::Skip(double seconds) {
    skipped += seconds;
}

void Timer::Start(double seconds, Action action) {
    m_action = std::make_shared<Action>(std::move(action));
    timers.emplace(realTime + seconds, m_action);
}

Ticker::Ticker(std::function<void(double)> tick) {
    if (steadyStart.load().count() == 0)
        steadyStart = SystemSteady() - Time::Steady();
    m_timer.setTimerType(Qt::PreciseTimer);
    m_timer.callOnTimeout([this, tick = std::move(tick)] {
        const double seconds = m_sinceLast.nsecsElapsed() / 1e9;
        m_sinceLast.start();
        tick(seconds);
    });
    m_sinceLast.start();
    SetRate(DefaultRate);
}

void Ticker::SetRate(int ticksPerSecond) {
    m_timer.start(1000 / (ticksPerSecond > 0 ? ticksPerSecond : DefaultRate));
}

} // namespace Dravelin
