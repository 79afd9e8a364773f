#include "shell/audio/SoundLibrary.h"

#include "core/Files.h"

namespace Dravelin {

AudioClip SoundLibrary::Clip(const QString& name) {
    if (!m_clips.contains(name))
        m_clips[name] = AudioClip::Open(QString("%1/sound/%2/%3.ogg").arg(ArtFolder(), m_folder, name));
    return m_clips[name];
}

} // namespace Dravelin
