#pragma once

#include "engine/sound/AudioClip.h"

#include <array>
#include <atomic>
#include <span>

namespace Dravelin {

/// Adds up the sounds that are playing. The main thread starts and stops voices; the output's thread calls Render,
/// which neither allocates, locks nor frees. The stage owns it.
class Mixer {
public:
    static constexpr int SampleRate = 48'000;

    /// One sound that is playing. The zero value names none.
    using Voice = quint64;

    static Mixer& Current();

    /// Gives none when all voices are taken.
    Voice Start(Samples samples, size_t from, bool loop, float volume);
    /// These do nothing for a voice that has ended.
    void SetVolume(Voice voice, float volume);
    void Stop(Voice voice);

    /// Holds every voice where it is.
    void SetPaused(bool paused) { m_paused = paused; }

    void Render(std::span<float> output) noexcept;

private:
    enum class State { Free, Playing, Stopping };

    /// The main thread writes the plain fields only while the slot is free, and the output only while it is not.
    struct Slot {
        std::atomic<State> state = State::Free;
        std::atomic<float> volume = 0;
        Voice voice = 0;
        Samples samples;
        size_t position = 0;
        float gain = 0;
        bool loop = false;
    };

    Slot* Find(Voice voice);
    static bool Add(Slot& slot, float targetGain, std::span<float> output);

    std::array<Slot, 32> m_slots;
    std::atomic<bool> m_paused = false;
    Voice m_lastVoice = 0;
};

} // namespace Dravelin
