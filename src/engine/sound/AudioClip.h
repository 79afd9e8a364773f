#pragma once

#include "core/Task.h"

#include <QString>

namespace Dravelin {

/// One channel at the mixer's rate.
using Samples = std::shared_ptr<const std::vector<float>>;

/// A sound file. Copies share it. Opening reads only its length; it is decoded off the main thread when first heard.
class AudioClip {
public:
    AudioClip() = default;
    /// A file that is missing or no sound gives the empty clip.
    static AudioClip Open(const QString& path);

    explicit operator bool() const { return m_file != nullptr; }
    bool operator==(const AudioClip&) const = default;

    QString Path() const { return m_file ? m_file->path : QString(); }
    double Length() const { return m_file ? m_file->seconds : 0; }
    /// Only for a clip that is not empty.
    Completion<Samples> Decode() const;

private:
    struct File {
        QString path;
        double seconds;
        std::optional<Completion<Samples>> decoded;
    };

    std::shared_ptr<File> m_file;
};

} // namespace Dravelin
