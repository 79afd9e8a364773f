#include "core/Files.h"

#include "core/storage/FileReplacement.h"

#include <QCoreApplication>
#include <QDir>
#include <QStandardPaths>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>

namespace Dravelin {

namespace {

QString dataFolder;

} // namespace

QString DataFolder() {
    return dataFolder.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) : dataFolder;
}

void SetDataFolder(const QString& folder) {
    dataFolder = folder;
}

bool ClaimFolder(const QString& folder) {
    const mode_t usual = ::umask(S_IRWXG | S_IRWXO);
    QDir().mkpath(folder);
    ::umask(usual);
    // Never closed: the system gives the folder free with the process. A file system without locks refuses nobody.
    const int claim = ::open(QFile::encodeName(folder), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    return ::flock(claim, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

QString ArtFolder() {
    return QDir::cleanPath(QCoreApplication::applicationDirPath() + "/../art");
}

std::optional<QByteArray> ReadFile(const QString& path, qint64 maxBytes) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly) || file.size() > maxBytes)
        return std::nullopt;
    QByteArray content = file.read(file.size());
    return content.size() == file.size() ? std::optional(std::move(content)) : std::nullopt;
}

bool ReplaceFile(const QString& path, const QByteArray& content, const ReplaceOptions& options) {
    FileReplacement file(path);
    return file.Append(content) && file.Commit(options);
}

void RemoveUnfinishedFiles(const QString& folder) {
    QDir directory(folder);
    for (const QString& name :
         directory.entryList({QString("*%1??????").arg(FileReplacement::UnfinishedMark)}, QDir::Files))
        directory.remove(name);
}

} // namespace Dravelin
