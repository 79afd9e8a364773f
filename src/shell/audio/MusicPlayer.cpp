#include "shell/audio/MusicPlayer.h"

#include "core/Rest.h"
#include "settings/Dal.h"
#include "shell/audio/VolumeSlider.h"

#include <QRandomGenerator>

namespace Dravelin {

QML_COMPONENT(MusicPlayer)
QML_TYPE(SoundTrack)

namespace {
constexpr VolumeSlider Slider{&UIManager::sliderMusic, Dal::getVolumeMusic, Dal::updateVolumeMusic};
}

void MusicPlayer::OnStarted() {
    MaxVoulume = Slider.Restore(MaxVoulume);
    ApplyVolumes();
}

void MusicPlayer::OnHidden() {
    ForgetTrack();
    EndFade(0);
}

void MusicPlayer::SetVolume() {
    MaxVoulume = Slider.Take(MaxVoulume);
    ApplyVolumes();
}

void MusicPlayer::SetState(int next) {
    switch (next) {
    case ResumeAfterVoice:
        voicePaused = false;
        for (Player& player : m_players)
            if (ActiveSound)
                player.source.Resume();
        break;
    case PauseForVoice:
        voicePaused = true;
        for (Player& player : m_players)
            player.source.Pause();
        break;
    case Silence:
        state = Silence;
        ForgetTrack();
        if (IsActive())
            StartRoutine(Fade(0));
        else
            EndFade(0);
        break;
    default:
        if (next != Home || IsHomeMusicAllowed())
            state = next;
    }
}

void MusicPlayer::OnFrame() {
    if (state == Home && !IsHomeMusicAllowed()) {
        SetState(Silence);
        return;
    }
    if (state != lastState)
        ServeState();
    HoldLoopSegment();
}

void MusicPlayer::ServeState() {
    lastState = state;
    const auto track = std::ranges::find_if(tracks, [this](SoundTrack* track) { return track->IDs.contains(state); });
    if (track == tracks.end() || (*track)->clip.isEmpty())
        SetState(Silence);
    else if (std::exchange(ActiveSound, *track) != *track)
        SwapTo(**track);
}

void MusicPlayer::SwapTo(const SoundTrack& track) {
    StopAllRoutines();
    m_active = 1 - m_active;
    Player& incoming = m_players[m_active];
    incoming.gain = 0;
    ApplyVolumes();
    const QString& name = track.clip[QRandomGenerator::global()->bounded(track.clip.size())];
    incoming.source.Play(m_library.Clip(name), track.Looping);
    if (voicePaused)
        incoming.source.Pause();
    StartRoutine(Fade(1));
}

void MusicPlayer::HoldLoopSegment() {
    AudioSource& source = m_players[m_active].source;
    if (!ActiveSound || !ActiveSound->LoopDuringClip || ActiveSound->timeLoopstart >= ActiveSound->timeLoopEnd ||
        !source.IsPlaying())
        return;
    Rest::PutOff();
    if (source.Position() >= ActiveSound->timeLoopEnd)
        source.Seek(ActiveSound->timeLoopstart);
}

void MusicPlayer::ForgetTrack() {
    ActiveSound = nullptr;
    lastState = Silence;
    voicePaused = false;
    StopAllRoutines();
}

Routine MusicPlayer::Fade(float target) {
    Player& active = m_players[m_active];
    Player& other = m_players[1 - m_active];
    const float activeFrom = active.gain;
    const float otherFrom = other.gain;
    for (double elapsed = 0; elapsed < fadeDurationInSec;) {
        const auto progress = float(elapsed / fadeDurationInSec);
        active.gain = std::lerp(activeFrom, target, progress);
        other.gain = std::lerp(otherFrom, 0.0f, progress);
        ApplyVolumes();
        co_await NextFrame();
        if (!voicePaused || target == 0)
            elapsed += Time::UnscaledDelta();
    }
    EndFade(target);
}

void MusicPlayer::EndFade(float target) {
    m_players[m_active].gain = target;
    m_players[1 - m_active].gain = 0;
    for (Player& player : m_players)
        if (player.gain == 0)
            player.source.Stop();
    ApplyVolumes();
}

void MusicPlayer::ApplyVolumes() {
    for (Player& player : m_players)
        player.source.SetVolume(MaxVoulume * player.gain);
}

} // namespace Dravelin
