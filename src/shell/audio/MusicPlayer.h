#pragma once

#include "core/Question.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioSource.h"
#include "shell/audio/SoundLibrary.h"

namespace Dravelin {

/// One entry of the music player's track list, declared in the scene.
class SoundTrack : public QObject {
    Q_OBJECT
    SETTING(QString, name, {})
    /// One of these is chosen at random when the track starts.
    SETTING(QStringList, clip, {})
    /// The music states that it serves.
    SETTING_AS(QList<int>, ids, IDs, {})
    SETTING_AS(bool, looping, Looping, true)
    SETTING_AS(bool, loopDuringClip, LoopDuringClip, false)
    SETTING(double, timeLoopstart, 0)
    SETTING(double, timeLoopEnd, 0)
};

/// The background music. Others ask for a state by number; it cross-fades to the track that serves it. The main scene
/// owns it.
class MusicPlayer : public Component {
    Q_OBJECT
    Q_PROPERTY(QQmlListProperty<Dravelin::SoundTrack> tracks READ Tracks)
    SCENE_INSTANCE(MusicPlayer, instance)
    SETTING(double, fadeDurationInSec, 1)

public:
    /// Any other positive number names a track.
    enum State { ResumeAfterVoice = -3, PauseForVoice = -2, Silence = -1, Home = 0, RoleView = 1 };

    Q_INVOKABLE void SetState(int next);
    /// Takes the volume from the settings page's slider, and stores it.
    Q_INVOKABLE void SetVolume();
    const AudioSource& getPlayer() const { return m_players[m_active].source; }

    /// Whether a room link is connected and signed in. Home music never plays there.
    Question<bool()> isInRoom;

    QList<SoundTrack*> tracks;
    QPointer<SoundTrack> ActiveSound;
    int state = Silence;
    float MaxVoulume = 0.5f;

protected:
    void OnStarted() override;
    void OnFrame() override;
    void OnHidden() override;

private:
    struct Player {
        AudioSource source;
        float gain = 0;
    };

    QQmlListProperty<SoundTrack> Tracks() { return {this, &tracks}; }
    bool IsHomeMusicAllowed() const { return !isInRoom(); }
    void ServeState();
    void SwapTo(const SoundTrack& track);
    void HoldLoopSegment();
    void ForgetTrack();
    /// Takes the active player's gain to `target` and the other's to nothing.
    Routine Fade(float target);
    void EndFade(float target);
    void ApplyVolumes();

    SoundLibrary m_library{"music"};
    std::array<Player, 2> m_players;
    int m_active = 0;
    int lastState = Silence;
    bool voicePaused = false;
};

} // namespace Dravelin
