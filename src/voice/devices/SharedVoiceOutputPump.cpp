#include "voice/devices/SharedVoiceOutputPump.h"

#include "core/Log.h"
#include "core/Time.h"

namespace Dravelin {
namespace {

using namespace std::chrono_literals;

constexpr std::chrono::nanoseconds Period = 20ms;

} // namespace

SharedVoiceOutputPump::SharedVoiceOutputPump(std::unique_ptr<ISharedVoiceOutputDevice> device, Render render,
                                             SharedVoiceRoute initialRoute)
    : m_device(std::move(device)), m_render(std::move(render)), m_acceptedRoute(initialRoute) {
    PutOffRest();
    m_thread = std::thread(&SharedVoiceOutputPump::Run, this);
}

SharedVoiceOutputPump::~SharedVoiceOutputPump() {
    {
        std::lock_guard lock(m_gate);
        m_isStopping = true;
    }
    m_wake.notify_one();
    m_thread.join();
}

void SharedVoiceOutputPump::Resume() {
    std::lock_guard lock(m_gate);
    if (Time::Steady() >= m_restsFrom)
        m_wake.notify_one();
    PutOffRest();
}

void SharedVoiceOutputPump::PutOffRest() {
    m_restsFrom = Time::Steady() + LongestSilence;
}

bool SharedVoiceOutputPump::SetRoute(SharedVoiceRoute route) {
    {
        std::lock_guard lock(m_gate);
        if (m_isStopping)
            return false;
        m_requestedRoute = route;
        m_hasRouteFailed = false;
        m_actualRoute.reset();
        m_isRouteConfirmed = false;
        PutOffRest();
    }
    m_wake.notify_one();
    return true;
}

std::optional<SharedVoiceRoute> SharedVoiceOutputPump::TakeRouteFailure() {
    std::lock_guard lock(m_gate);
    return std::exchange(m_hasRouteFailed, false) ? std::optional(m_acceptedRoute) : std::nullopt;
}

void SharedVoiceOutputPump::Flush() {
    {
        std::lock_guard lock(m_gate);
        m_isFlushing = true;
    }
    m_wake.notify_one();
}

std::optional<SharedVoiceRoute> SharedVoiceOutputPump::ActualRoute() const {
    std::lock_guard lock(m_gate);
    return m_actualRoute;
}

bool SharedVoiceOutputPump::RouteConfirmed() const {
    std::lock_guard lock(m_gate);
    return m_isRouteConfirmed;
}

template <class Operation>
auto SharedVoiceOutputPump::Unlocked(std::unique_lock<std::mutex>& lock, Operation operation) {
    lock.unlock();
    const auto result = operation();
    lock.lock();
    return result;
}

void SharedVoiceOutputPump::Run() {
    std::unique_lock lock(m_gate, std::defer_lock);
    try {
        std::chrono::nanoseconds next = Time::Steady();
        for (lock.lock(); !m_isStopping;) {
            if (std::exchange(m_isFlushing, false)) {
                Unlocked(lock, [this] { return m_device->Flush(), true; });
                continue;
            }
            if (m_requestedRoute) {
                ApplyRoute(lock);
                continue;
            }
            const std::chrono::nanoseconds now = Time::Steady();
            if (now >= m_restsFrom) {
                m_wake.wait(lock, [&] { return IsCalled() || now < m_restsFrom; });
                continue;
            }
            if (now >= next) {
                PlayFrame(lock);
                // Frames that were missed are not made up for in a burst.
                next = next + Period > now ? next + Period : now + Period;
                continue;
            }
            m_wake.wait_for(lock, next - now, [this] { return IsCalled(); });
        }
    } catch (...) {
        Log::CurrentError("Voice");
        m_lastError = "CommunicationOutputUnavailable";
    }
    if (!lock.owns_lock())
        lock.lock();
    m_isStopping = true;
}

void SharedVoiceOutputPump::PlayFrame(std::unique_lock<std::mutex>& lock) {
    const auto [actual, isConfirmed, isSilent] = Unlocked(lock, [this] {
        m_render(m_frame);
        if (!m_device->Write(m_frame))
            throw std::runtime_error("The voice output has failed.");
        const bool isSilent = std::ranges::all_of(m_frame, [](float sample) { return sample == 0; });
        return std::tuple(m_device->ActualRoute(), m_device->RouteConfirmed(), isSilent);
    });
    if (!isSilent)
        PutOffRest();
    if (m_requestedRoute)
        return;
    m_actualRoute = actual;
    m_isRouteConfirmed = isConfirmed;
}

void SharedVoiceOutputPump::ApplyRoute(std::unique_lock<std::mutex>& lock) {
    const SharedVoiceRoute route = *std::exchange(m_requestedRoute, std::nullopt);
    if (Unlocked(lock, [&] { return m_device->SetRoute(route); })) {
        m_acceptedRoute = route;
        return;
    }
    // A newer request makes up for this one.
    if (m_requestedRoute)
        return;
    if (Unlocked(lock, [&] { return m_device->SetRoute(m_acceptedRoute); })) {
        m_hasRouteFailed = !m_requestedRoute;
        return;
    }
    m_lastError = "OutputRouteChangeFailed";
    m_isStopping = true;
}

} // namespace Dravelin
