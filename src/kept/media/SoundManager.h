#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioSource.h"
#include "shell/audio/SoundLibrary.h"

// The name of a clip that the scene sets, and the operation that plays it once.
#define EVENT_SOUND(operation, inScene, clip)                                                                          \
    SETTING_AS(QString, inScene, clip, {})                                                                             \
    Q_INVOKABLE void operation() {                                                                                     \
        FxPlayer.PlayOneShot(m_effects.Clip(clip));                                                                    \
    }

namespace Dravelin {

/// A self-contained holder of one sound for each event and of a background clip, for a scene to bind to its events.
class SoundManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(SoundManager, instance)
    SETTING(QString, clipGame, {})
    /// The level of the background clip on each of its two routes.
    SETTING(float, mixerGame, 1)
    SETTING(float, mixerLobby, 0.5f)

    // clang-format off
    EVENT_SOUND(PlayFX_Dodge, clipDodge, clipDodge)
    EVENT_SOUND(PlayFX_Jump, clipJump, clipJump)
    EVENT_SOUND(PlayFX_PeopleCare, clipPeopleCare, clipPeopleCare)
    EVENT_SOUND(PlayFX_HitBase, clipHitBase, clipHitBase)
    EVENT_SOUND(PlayFX_Stumble, clipStumble, clipStumble)
    EVENT_SOUND(PlayFX_Fly, clipFly, clipFly)
    EVENT_SOUND(PlayFX_Shield, clipShield, clipShield)
    EVENT_SOUND(PlayFX_SpeedUp, clipSpeedUp, clipSpeedUp)
    EVENT_SOUND(PlayFX_SpeedDown, clipSpeedDown, ClipSpeedDown)
    EVENT_SOUND(PlayFX_GifftVaccine, clipGiftVaccine, clipGiftVaccine)
    EVENT_SOUND(PlayFX_ActionNearToEnd, clipActionNearToEnd, clipActionNearToEnd)
    EVENT_SOUND(PlayFX_FollowerLoud, clipFollowerLoud, clipFollowerLoud)
    EVENT_SOUND(PlayFX_Dead, clipDead, clipDead)
    EVENT_SOUND(PlayFX_StartCalculationReawrd, clipStartCalculateReward, clipStartCalculateReward)
    EVENT_SOUND(PlayFX_GetMask, clipGetMask, clipGetMask)
    EVENT_SOUND(PlayFX_PourcheSuccess, pourcheSuccess, pourcheSuccess)
    EVENT_SOUND(PlayFX_PourcheFailed, pourcheFailed, pourcheFailed)

public:
    // clang-format on
    Q_INVOKABLE void StartGameMode() { StartBackground(mixerGame); }
    Q_INVOKABLE void StartLobbyMode() { StartBackground(mixerLobby); }
    /// Pauses or resumes all sound of the application.
    Q_INVOKABLE void PauseSounds(bool enable) { Mixer::Current().SetPaused(enable); }

    AudioSource player;
    AudioSource FxPlayer;

private:
    void StartBackground(float level);

    SoundLibrary m_music{"music"};
    SoundLibrary m_effects{"effects"};
};

} // namespace Dravelin

#undef EVENT_SOUND
