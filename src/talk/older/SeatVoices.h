#pragma once

#include "engine/sound/Mixer.h"
#include "voice/older/SeatVoicePlayback.h"

#include <map>
#include <memory>
#include <mutex>

namespace Dravelin {

/// What the members say on the older voice, each with a playback in the mixer. Main thread only, but for Of.
class SeatVoices {
public:
    SeatVoices();
    ~SeatVoices();

    /// An open microphone that is silent for so long is asked for again.
    static constexpr double SecondsOfSilence = 3;

    /// Once a frame: whoever sits at the table is heard. `recheck` is called for a seat whose speech does not arrive.
    void Follow(const std::function<void(int seat)>& recheck);
    void Clear();
    /// Forgets what came from this listener.
    void StopAdminPlayback(const AdminRoomListener& owner);

    /// From any thread; none for a seat that is not heard.
    std::shared_ptr<SeatVoicePlayback> Of(int seat) const;

private:
    class Voice;

    mutable std::mutex m_gate;
    std::map<int, std::unique_ptr<Voice>> m_voices;
};

} // namespace Dravelin
