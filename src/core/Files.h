#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

namespace Dravelin {

/// The folder of everything the client keeps between runs. Set once, before the stage opens.
QString DataFolder();
void SetDataFolder(const QString& folder);

/// Claims a folder for this process until it ends, however it ends. False when a client has it already. One that it
/// makes is closed to other users; one that exists stays as it is, since it may be theirs, too.
[[nodiscard]] bool ClaimFolder(const QString& folder);

/// The art and sound that the build makes: the folder `art` beside the one that holds the program.
QString ArtFolder();

/// None when the file cannot be read or is longer than `maxBytes`.
std::optional<QByteArray> ReadFile(const QString& path, qint64 maxBytes = 256 * 1024 * 1024);

struct ReplaceOptions {
    bool ownerOnly = false;
    /// When given, what the file held before stays under this path.
    QString backupPath;
    /// Flushing takes a disk longer than writing. What is checked when it is read, and can be had again, needs none.
    bool isFlushed = true;
};

/// Writes beside the file, flushes, renames and flushes the folder, which it makes if need be. On failure (a full disk)
/// it answers false and the old file stands; only when the folder's flush fails may either be there. Any thread.
[[nodiscard]] bool ReplaceFile(const QString& path, const QByteArray& content, const ReplaceOptions& options = {});

/// Removes the half-written files that a kill inside ReplaceFile left in a folder.
void RemoveUnfinishedFiles(const QString& folder);

} // namespace Dravelin
