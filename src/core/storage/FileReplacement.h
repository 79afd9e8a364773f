#pragma once

#include "core/Files.h"

#include <QTemporaryFile>

namespace Dravelin {

/// A file's new content, written beside it piece by piece. The file itself changes only at `Commit`; without one
/// nothing is left behind. Any thread, one at a time.
class FileReplacement {
public:
    /// Stands in the name of what is being written.
    static constexpr auto UnfinishedMark = ".unfinished-";

    /// Makes the file's folder if need be.
    explicit FileReplacement(const QString& path);

    [[nodiscard]] bool Append(QByteArrayView bytes);
    /// Flushes and renames. On failure the old file stands.
    [[nodiscard]] bool Commit(const ReplaceOptions& options = {});

private:
    const QString m_path;
    /// Made readable by its owner only, and removed again unless it has been renamed.
    QTemporaryFile m_beside;
    bool m_isWhole;
};

} // namespace Dravelin
