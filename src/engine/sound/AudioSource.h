#pragma once

#include "engine/sound/Mixer.h"

namespace Dravelin {

/// Plays one clip at a time, and one-shots over it. Whether it plays, and where, follows Time::Real(), so the game
/// behaves the same with a sound device and without. Main thread only.
class AudioSource {
public:
    AudioSource() = default;
    AudioSource(const AudioSource&) = delete;

    /// Replaces what was playing. The empty clip only stops that.
    void Play(const AudioClip& clip, bool loop = false, double fromSeconds = 0);
    void PlayOneShot(const AudioClip& clip);
    void Stop();
    void Pause();
    void Resume();
    void Seek(double seconds);
    void SetVolume(float volume);

    const AudioClip& Clip() const { return m_clip; }
    bool IsPlaying() const { return m_state == State::Playing && (m_loop || Position() < m_clip.Length()); }
    double Position() const;
    float Volume() const { return m_volume; }

private:
    /// A clip on its way to the mixer, or in it. Destroying it silences it.
    struct Sound {
        ~Sound();

        Mixer::Voice voice = 0;
        float volume = 0;
        double endsAt = 0;
    };

    enum class State { Stopped, Playing, Paused };

    std::shared_ptr<Sound> Begin(const AudioClip& clip, bool loop, double fromSeconds) const;

    AudioClip m_clip;
    std::shared_ptr<Sound> m_sound;
    std::vector<std::shared_ptr<Sound>> m_oneShots;
    State m_state = State::Stopped;
    double m_from = 0;
    double m_startedAt = 0;
    float m_volume = 1;
    bool m_loop = false;
};

} // namespace Dravelin
