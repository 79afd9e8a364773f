#include "assets/backend/AssetFileCache.h"

#include "assets/catalog/AssetCatalog.h"
#include "core/Files.h"

#include <QDir>

namespace Dravelin {

QString AssetFileCache::PathOf(const QString& sha256) const {
    if (!IsSha256(sha256))
        throw AssetDeliveryException("A cached file is named by its hash.");
    return m_folder + '/' + sha256;
}

bool AssetFileCache::Holds(const AssetFile& file) const {
    return QFileInfo(PathOf(file.sha256)).size() == file.size;
}

std::optional<QByteArray> AssetFileCache::Read(const QString& sha256, qint64 maxBytes) const {
    auto content = ReadFile(PathOf(sha256), maxBytes);
    return content && Sha256Of(*content) == sha256 ? content : std::nullopt;
}

bool AssetFileCache::Store(const QString& sha256, const QByteArray& content) const {
    if (Sha256Of(content) != sha256)
        return false;
    if (!ReplaceFile(PathOf(sha256), content, {.isFlushed = false}))
        throw AssetStorageException("The asset cache cannot be written.");
    return true;
}

void AssetFileCache::KeepOnly(const QSet<QString>& hashes) const {
    QDir folder(m_folder);
    for (const QString& name : folder.entryList(QDir::Files | QDir::Hidden, QDir::NoSort))
        if (!hashes.contains(name))
            folder.remove(name);
}

} // namespace Dravelin
