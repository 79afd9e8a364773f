#pragma once

#include "engine/sound/AudioClip.h"
#include "voice/sound/SharedPcmRing.h"

#include <array>
#include <atomic>
#include <span>

namespace Dravelin {

/// Sound that is made while it plays, such as speech.
class ILiveSound {
public:
    virtual ~ILiveSound() = default;
    /// Fills in the next samples. It runs on the output's thread, so it neither waits, allocates, frees nor logs.
    virtual void Render(std::span<float> block) noexcept = 0;
};

/// Adds up the sounds that are playing. The main thread starts and stops them; the output's thread calls Render,
/// which neither allocates, locks nor frees. The stage owns it.
class Mixer {
public:
    static constexpr int SampleRate = 48'000;

    /// How loud speech is at the ear, where a phone has a loudspeaker for it alone.
    static constexpr float EarpieceVolume = 0.25f;

    /// One sound that is playing. The zero value names none.
    using Voice = quint64;

    static Mixer& Current();

    /// Gives none when all voices are taken.
    Voice Start(Samples samples, size_t from, bool loop, float volume);
    /// These do nothing for a voice that has ended.
    void SetVolume(Voice voice, float volume);
    void Stop(Voice voice);

    /// False when too many play already. Clips do not count.
    bool Add(ILiveSound& sound);
    /// Once it returns, the sound is no longer asked for samples.
    void Remove(ILiveSound& sound);
    /// The volume of all live sounds together.
    void SetLiveVolume(float volume) { m_liveVolume = volume; }
    float LiveVolume() const { return m_liveVolume; }

    /// Holds every clip where it is, and is silent.
    void SetPaused(bool paused) { m_paused = paused; }

    /// Whether nothing plays.
    bool IsIdle() const;
    /// The device has run dry and played silence for a while. Called by the output's thread.
    void AddPause(size_t samples) noexcept;
    /// What was given out in the last second, for whoever takes its echo out of the microphone. One thread reads it.
    std::shared_ptr<SharedPcmRing> Played() const { return m_played; }
    bool IsEchoAwaited() const { return m_played.use_count() > 1; }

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

    struct LiveSlot {
        /// None while the slot is free, or while the output's thread has taken the sound out to render it.
        std::atomic<ILiveSound*> sound = nullptr;
        /// For the main thread: the sound that the slot belongs to.
        ILiveSound* owner = nullptr;
    };

    Slot* Find(Voice voice);
    void AddAll(std::span<float> output) noexcept;
    void AddLive(std::span<float> output) noexcept;
    static bool Add(Slot& slot, float targetGain, std::span<float> output);

    std::array<Slot, 32> m_slots;
    std::array<LiveSlot, 128> m_live;
    std::atomic<float> m_liveVolume = 1;
    float m_liveGain = 1;
    std::array<float, 960> m_block;
    const std::shared_ptr<SharedPcmRing> m_played = std::make_shared<SharedPcmRing>(SampleRate);
    std::atomic<bool> m_paused = false;
    Voice m_lastVoice = 0;
};

} // namespace Dravelin
