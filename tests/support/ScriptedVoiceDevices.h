#pragma once

#include "voice/devices/VoiceDevices.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <map>
#include <mutex>
#include <vector>

namespace Dravelin {

/// Voice devices that answer as the test says. What the shared voice plays and records passes through lists, for any
/// thread; everything else belongs to the test's thread.
struct ScriptedVoiceDevices : IVoiceDevices, std::enable_shared_from_this<ScriptedVoiceDevices> {
    using Status = ISharedVoiceCapture::Status;
    using Result = ISharedVoiceCaptureSource::Result;
    static constexpr size_t FrameSamples = 960;

    bool mayRecord = true;
    int permissionRequests = 0;
    bool isReleased = true;
    bool hasHeadset = false;

    // The microphone of the shared voice.
    Status routeStatus = Status::Done;
    Status startStatus = Status::Done;
    bool microphoneRouteWorks = true;
    bool microphoneRouteFailed = false;
    bool isInterrupted = false;
    bool focusCanBeRecovered = true;
    ISharedVoiceCapture::FocusRecovery focusRecovery = ISharedVoiceCapture::FocusRecovery::None;
    /// What the last start or change has asked for.
    SharedVoiceInputOptions microphoneOptions;
    int starts = 0;
    int microphones = 0;
    /// Going away while open.
    std::atomic<bool> isUnplugged = false;

    // The output of the shared voice.
    std::atomic<bool> outputWorks = true;
    std::atomic<bool> outputConfirms = true;
    /// The routes that it refuses.
    std::vector<SharedVoiceRoute> refusedRoutes;
    std::atomic<int> outputs = 0;
    std::atomic<int> flushes = 0;

    // The older voice's microphone.
    std::map<IVoicePlugin::Setting, double> settings;
    bool pluginRecords = false;
    int pluginStops = 0;
    std::vector<float> ring;
    int ringPosition = 0;

    /// Records frames of a steady level.
    void Speak(int frames, float level = 0.1f) {
        std::lock_guard lock(mutex);
        for (int frame = 0; frame < frames; ++frame)
            m_recorded.emplace_back(FrameSamples, level);
    }
    void SpeakFrame(std::vector<float> frame) {
        std::lock_guard lock(mutex);
        m_recorded.push_back(std::move(frame));
    }
    size_t Unread() {
        std::lock_guard lock(mutex);
        return m_recorded.size();
    }
    /// Records into the older voice's ring.
    void SpeakIntoRing(std::span<const float> samples) {
        for (const float sample : samples) {
            ring[size_t(ringPosition)] = sample;
            ringPosition = (ringPosition + 1) % int(ring.size());
        }
    }
    /// What the output was given since this was last asked, and not told to forget.
    std::vector<float> TakePlayed() {
        std::lock_guard lock(mutex);
        return std::exchange(m_played, {});
    }

    bool MayRecord() const override { return mayRecord; }
    void AskToRecord() override { ++permissionRequests; }
    bool IsCaptureReleased() const override { return isReleased && !pluginRecords; }
    bool HasConnectedHeadset() const override { return hasHeadset; }
    std::unique_ptr<ISharedVoiceCapture> MakeCapture() override {
        return std::make_unique<Microphone>(shared_from_this());
    }
    std::unique_ptr<ISharedVoiceOutputDevice> MakeOutput(SharedVoiceRoute route) override {
        if (!outputWorks)
            throw std::runtime_error("There is no output.");
        return std::make_unique<Output>(shared_from_this(), route);
    }
    std::unique_ptr<IVoicePlugin> MakePlugin(int sampleRate, int lengthInSeconds) override {
        ring.assign(size_t(sampleRate * lengthInSeconds), 0);
        return std::make_unique<Plugin>(shared_from_this());
    }

private:
    using Devices = std::shared_ptr<ScriptedVoiceDevices>;

    class Microphone : public ISharedVoiceCapture {
    public:
        explicit Microphone(Devices devices) : m_devices(std::move(devices)) { ++m_devices->microphones; }
        ~Microphone() override { --m_devices->microphones; }

        Status PrepareRoute(SharedVoiceRoute route) override {
            m_devices->microphoneOptions.Route = route;
            return m_devices->routeStatus;
        }
        Status Start(const SharedVoiceInputOptions& options) override {
            ++m_devices->starts;
            m_devices->microphoneOptions = options;
            DiscardPending();
            m_isRunning = m_devices->startStatus == Status::Done;
            return m_devices->startStatus;
        }
        void Stop() override { m_isRunning = false; }
        bool SetRoute(SharedVoiceRoute route) override {
            if (m_devices->microphoneRouteWorks)
                m_devices->microphoneOptions.Route = route;
            return m_devices->microphoneRouteWorks;
        }
        bool HasRouteChangeFailed() const override { return m_devices->microphoneRouteFailed; }
        void SetHardwareAgc(bool enabled) override { m_devices->microphoneOptions.HardwareAgc = enabled; }
        bool IsInterrupted() const override { return m_devices->isInterrupted; }
        bool RecoverFocus() override { return m_devices->focusCanBeRecovered; }
        FocusRecovery FocusRecoveryStatus() const override { return m_devices->focusRecovery; }

        Result Read(std::span<float> frame) override {
            if (!IsRunning())
                return Result::Ended;
            std::lock_guard lock(m_devices->mutex);
            if (m_devices->m_recorded.empty())
                return Result::NothingYet;
            std::ranges::copy(m_devices->m_recorded.front(), frame.begin());
            m_devices->m_recorded.pop_front();
            return Result::Frame;
        }
        bool IsRunning() const override { return m_isRunning && !m_devices->isUnplugged; }
        void DiscardPending() override {
            std::lock_guard lock(m_devices->mutex);
            m_devices->m_recorded.clear();
        }

    private:
        const Devices m_devices;
        std::atomic<bool> m_isRunning = false;
    };

    class Output : public ISharedVoiceOutputDevice {
    public:
        Output(Devices devices, SharedVoiceRoute route) : m_devices(std::move(devices)), m_route(route) {
            ++m_devices->outputs;
        }
        ~Output() override { --m_devices->outputs; }

        bool Write(std::span<const float> frame) override {
            std::lock_guard lock(m_devices->mutex);
            m_devices->m_played.insert(m_devices->m_played.end(), frame.begin(), frame.end());
            return m_devices->outputWorks;
        }
        void Flush() override {
            std::lock_guard lock(m_devices->mutex);
            m_devices->m_played.clear();
            ++m_devices->flushes;
        }
        bool SetRoute(SharedVoiceRoute route) override {
            if (std::ranges::count(m_devices->refusedRoutes, route))
                return false;
            m_route = route;
            return true;
        }
        std::optional<SharedVoiceRoute> ActualRoute() const override {
            return m_route == SharedVoiceRoute::Auto ? SharedVoiceRoute::Speaker : m_route;
        }
        bool RouteConfirmed() const override { return m_devices->outputConfirms; }

    private:
        const Devices m_devices;
        SharedVoiceRoute m_route;
    };

    class Plugin : public IVoicePlugin {
    public:
        explicit Plugin(Devices devices) : m_devices(std::move(devices)) {}

        void StartMic() override { m_devices->pluginRecords = true; }
        void StopMic() override {
            m_devices->pluginRecords = false;
            ++m_devices->pluginStops;
        }
        bool IsRecording() const override { return m_devices->pluginRecords; }
        int GetPosition() override { return m_devices->ringPosition; }
        std::span<const float> GetData() const override { return m_devices->ring; }
        bool Supports(Setting) const override { return true; }
        void Set(Setting setting, double value) override { m_devices->settings[setting] = value; }
        double Get(Setting setting) const override { return m_devices->settings[setting]; }

    private:
        const Devices m_devices;
    };

    std::mutex mutex;
    std::deque<std::vector<float>> m_recorded;
    std::vector<float> m_played;
};

} // namespace Dravelin
