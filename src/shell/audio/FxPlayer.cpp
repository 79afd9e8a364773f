#include "shell/audio/FxPlayer.h"

#include "settings/Dal.h"
#include "shell/audio/VolumeSlider.h"

namespace Dravelin {

QML_COMPONENT(FxPlayer)

namespace {
constexpr VolumeSlider Slider{&UIManager::sliderFx, Dal::getVolumeFx, Dal::updateVolumeFx};
}

void FxPlayer::OnStarted() {
    player.SetVolume(Slider.Restore(1));
}

void FxPlayer::SetVolume() {
    player.SetVolume(Slider.Take(player.Volume()));
}

void FxPlayer::Play(const QStringList& clips, int index) {
    if (index >= 0 && index < clips.size())
        player.PlayOneShot(m_library.Clip(clips[index]));
}

} // namespace Dravelin
