#include "engine/sound/AudioSource.h"

#include "engine/scene/Stage.h"

namespace Dravelin {

namespace {

/// How long after its end by the clock a one-shot may still be in the output's buffer.
constexpr double OutputLag = 0.5;
/// More are not told apart, and would take the mixer's voices from the narrator.
constexpr size_t MostOneShots = 16;

} // namespace

AudioSource::Sound::~Sound() {
    if (Stage::IsOpen())
        Mixer::Current().Stop(voice);
}

std::shared_ptr<AudioSource::Sound> AudioSource::Begin(const AudioClip& clip, bool loop, double fromSeconds) const {
    auto sound = std::make_shared<Sound>();
    sound->volume = m_volume;
    sound->endsAt = Time::Real() + clip.Length() - fromSeconds;
    IAudioOutput& output = *Platform::Current().audio;
    if (!output.IsAudible())
        return sound;
    output.Wake();
    const Completion<Samples> decoded = clip.Decode();
    decoded.Then([wanted = std::weak_ptr(sound), decoded, loop, from = size_t(fromSeconds * Mixer::SampleRate)] {
        if (const std::shared_ptr<Sound> sound = wanted.lock())
            sound->voice = Mixer::Current().Start(decoded.Result(), from, loop, sound->volume);
    });
    return sound;
}

void AudioSource::Play(const AudioClip& clip, bool loop, double fromSeconds) {
    m_clip = clip;
    m_loop = loop;
    m_from = std::clamp(fromSeconds, 0.0, clip.Length());
    m_startedAt = Time::Real();
    m_state = clip ? State::Playing : State::Stopped;
    m_sound = clip ? Begin(clip, loop, m_from) : nullptr;
}

void AudioSource::PlayOneShot(const AudioClip& clip) {
    std::erase_if(m_oneShots, [](const auto& sound) { return sound->endsAt + OutputLag < Time::Real(); });
    if (clip && m_oneShots.size() < MostOneShots)
        m_oneShots.push_back(Begin(clip, false, 0));
}

void AudioSource::Stop() {
    m_state = State::Stopped;
    m_from = 0;
    m_sound.reset();
    m_oneShots.clear();
}

void AudioSource::Pause() {
    if (!IsPlaying())
        return;
    m_from = Position();
    m_state = State::Paused;
    m_sound.reset();
}

void AudioSource::Resume() {
    if (m_state == State::Paused)
        Play(m_clip, m_loop, m_from);
}

void AudioSource::Seek(double seconds) {
    if (m_state == State::Playing)
        Play(m_clip, m_loop, seconds);
    else
        m_from = seconds;
}

void AudioSource::SetVolume(float volume) {
    m_volume = std::clamp(volume, 0.0f, 1.0f);
    const auto apply = [this](const std::shared_ptr<Sound>& sound) {
        Platform::Current().audio->Wake();
        sound->volume = m_volume;
        Mixer::Current().SetVolume(sound->voice, m_volume);
    };
    if (m_sound)
        apply(m_sound);
    std::ranges::for_each(m_oneShots, apply);
}

double AudioSource::Position() const {
    if (m_state != State::Playing)
        return m_from;
    const double position = m_from + Time::Real() - m_startedAt;
    return m_loop ? std::fmod(position, m_clip.Length()) : std::min(position, m_clip.Length());
}

} // namespace Dravelin
