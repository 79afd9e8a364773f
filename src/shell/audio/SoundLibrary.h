#pragma once

#include "engine/sound/AudioClip.h"

#include <QHash>

namespace Dravelin {

/// The clips of one folder of the client's own sounds, opened when first asked for.
class SoundLibrary {
public:
    /// `folder` lies below the art folder's "sound".
    explicit SoundLibrary(QString folder) : m_folder(std::move(folder)) {}

    /// Empty when there is no such file. The name is the client's own, never one from a server.
    AudioClip Clip(const QString& name);

private:
    QString m_folder;
    QHash<QString, AudioClip> m_clips;
};

} // namespace Dravelin
