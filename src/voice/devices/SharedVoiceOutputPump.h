#pragma once

#include "voice/devices/VoiceDevices.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace Dravelin {

/// Asks for 20 ms of speech every 20 ms and gives them to an output device, on a thread of its own. It changes the
/// device's route between two frames, and rests after a silence. Any thread may call any operation, and none waits
/// for the device.
class SharedVoiceOutputPump {
public:
    /// Fills in a frame, on the pump's thread.
    using Render = std::function<void(std::span<float> frame)>;

    static constexpr std::chrono::milliseconds LongestSilence{500};

    /// The device plays through `initialRoute` already.
    SharedVoiceOutputPump(std::unique_ptr<ISharedVoiceOutputDevice> device, Render render,
                          SharedVoiceRoute initialRoute);
    /// Waits for the frame under way, and closes the device.
    ~SharedVoiceOutputPump();

    /// Speech is on its way: it goes on for LongestSilence at least.
    void Resume();

    /// Nothing is played until the device has taken or refused the route. False once the pump has ended.
    bool SetRoute(SharedVoiceRoute route);
    /// Once after each refusal: the route that was kept.
    std::optional<SharedVoiceRoute> TakeRouteFailure();
    /// Forgets what the device has not played yet.
    void Flush();

    /// None until the device has played through the last route that was asked for.
    std::optional<SharedVoiceRoute> ActualRoute() const;
    bool RouteConfirmed() const;
    /// "CommunicationOutputUnavailable", "OutputRouteChangeFailed", or empty while it runs.
    const char* LastError() const { return m_lastError; }

private:
    void Run();
    bool IsCalled() const { return m_isStopping || m_isFlushing || m_requestedRoute; }
    void PutOffRest();
    void ApplyRoute(std::unique_lock<std::mutex>& lock);
    void PlayFrame(std::unique_lock<std::mutex>& lock);
    /// Calls the device without the lock.
    template <class Operation>
    auto Unlocked(std::unique_lock<std::mutex>& lock, Operation operation);

    const std::unique_ptr<ISharedVoiceOutputDevice> m_device;
    const Render m_render;

    mutable std::mutex m_gate;
    std::condition_variable m_wake;
    bool m_isStopping = false;
    bool m_isFlushing = false;
    std::chrono::nanoseconds m_restsFrom{};
    std::optional<SharedVoiceRoute> m_requestedRoute;
    SharedVoiceRoute m_acceptedRoute;
    bool m_hasRouteFailed = false;
    std::optional<SharedVoiceRoute> m_actualRoute;
    bool m_isRouteConfirmed = false;

    std::atomic<const char*> m_lastError = "";
    std::array<float, 960> m_frame{};
    std::thread m_thread;
};

} // namespace Dravelin
