#include "kept/media/SoundManager.h"

namespace Dravelin {

QML_COMPONENT(SoundManager)

void SoundManager::StartBackground(float level) {
    player.SetVolume(level);
    if (!player.IsPlaying())
        player.Play(m_music.Clip(clipGame), true);
}

} // namespace Dravelin
