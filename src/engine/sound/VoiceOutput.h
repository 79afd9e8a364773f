#pragma once

#include "engine/sound/Mixer.h"
#include "voice/devices/VoiceDevices.h"
#include "voice/sound/SharedVoicePlaybackTransition.h"

namespace Dravelin {

/// The shared voice in the mixer. What is written waits in a queue, which is played a little faster or slower to keep
/// its length, since writer and device each have a clock of their own.
class VoiceOutput : public ISharedVoiceOutputDevice, private ILiveSound {
public:
    /// Throws std::runtime_error when the mixer has no place left.
    VoiceOutput(Mixer& mixer, SharedVoiceRoute route);
    ~VoiceOutput() override;

    bool Write(std::span<const float> frame) override;
    void Flush() override { m_queue.Clear(); }

    /// Every route is the default device, and the earpiece is quieter.
    bool SetRoute(SharedVoiceRoute route) override;
    std::optional<SharedVoiceRoute> ActualRoute() const override {
        return m_route == SharedVoiceRoute::Auto ? SharedVoiceRoute::Speaker : m_route;
    }
    bool RouteConfirmed() const override { return true; }

private:
    void Render(std::span<float> block) noexcept override;

    Mixer& m_mixer;
    /// The volume of the older voice, which is heard in turn with this one.
    const float m_earlierVolume;
    SharedVoiceRoute m_route;
    SharedPcmRing m_queue;

    // Used by the output's thread alone.
    SharedVoicePlaybackTransition m_transition;
    float m_usualLength;
    bool m_isFlowing = false;
};

} // namespace Dravelin
