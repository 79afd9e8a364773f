#include "engine/Files.h"

#include <QDir>
#include <QStandardPaths>
#include <QTemporaryFile>

#include <cstdio>
#include <unistd.h>

namespace Dravelin {

namespace {

constexpr auto UnfinishedMark = ".unfinished-";

QString dataFolder;

/// A second name for the old content, so that the file itself is never missing.
void KeepAs(const QString& path, const QString& backupPath) {
    if (!QFile::exists(path))
        return;
    QFile::remove(backupPath);
    if (::link(QFile::encodeName(path), QFile::encodeName(backupPath)) != 0)
        QFile::copy(path, backupPath);
}

} // namespace

QString DataFolder() {
    return dataFolder.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) : dataFolder;
}

void SetDataFolder(const QString& folder) {
    dataFolder = folder;
}

QString ArtFolder() {
    return DRAVELIN_ART_DIR;
}

std::optional<QByteArray> ReadFile(const QString& path, qint64 maxBytes) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly) || file.size() > maxBytes)
        return std::nullopt;
    QByteArray content = file.read(file.size());
    return content.size() == file.size() ? std::optional(std::move(content)) : std::nullopt;
}

bool ReplaceFile(const QString& path, const QByteArray& content, const ReplaceOptions& options) {
    if (!QDir().mkpath(QFileInfo(path).absolutePath()))
        return false;
    // Made readable by its owner only, and removed again unless it has been renamed.
    QTemporaryFile beside(QFileInfo(path).absoluteFilePath() + UnfinishedMark + "XXXXXX");
    if (!beside.open() || beside.write(content) != content.size() || !beside.flush() || ::fsync(beside.handle()) != 0)
        return false;
    if (!options.ownerOnly)
        beside.setPermissions(beside.permissions() | QFile::ReadGroup | QFile::ReadOther);
    if (!options.backupPath.isEmpty())
        KeepAs(path, options.backupPath);
    return std::rename(QFile::encodeName(beside.fileName()), QFile::encodeName(path)) == 0;
}

void RemoveUnfinishedFiles(const QString& folder) {
    QDir directory(folder);
    for (const QString& name : directory.entryList({QString("*%1??????").arg(UnfinishedMark)}, QDir::Files))
        directory.remove(name);
}

} // namespace Dravelin
