#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioSource.h"
#include "shell/audio/SoundLibrary.h"

namespace Dravelin {

/// Plays short sounds over whatever else is playing, at the effects volume. The main scene owns it.
class FxPlayer : public Component {
    Q_OBJECT
    SCENE_INSTANCE(FxPlayer, instance)
    /// The names of the menu sounds and of the in-game sounds, by index.
    SETTING_AS(QStringList, fxClips, FxClips, {})
    SETTING_AS(QStringList, fxGameClips, FxGameClips, {})

public:
    /// An index outside the list plays nothing.
    Q_INVOKABLE void PlayFx(int FxNumber) { Play(FxClips, FxNumber); }
    Q_INVOKABLE void PlayGameFx(int FxNumber) { Play(FxGameClips, FxNumber); }
    /// Takes the volume from the settings page's slider, and stores it.
    Q_INVOKABLE void SetVolume();

    AudioSource player;

protected:
    void OnStarted() override;

private:
    void Play(const QStringList& clips, int index);

    SoundLibrary m_library{"effects"};
};

} // namespace Dravelin
