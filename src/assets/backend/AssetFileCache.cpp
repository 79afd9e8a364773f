#include "assets/backend/AssetFileCache.h"

#include "assets/catalog/AssetCatalog.h"
#include "core/Files.h"
#include "core/Log.h"

#include <QDir>

namespace Dravelin {

namespace {

constexpr auto LastCatalogFile = "catalog.hash";

} // namespace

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
        if (name != LastCatalogFile && !hashes.contains(name))
            folder.remove(name);
}

qint64 AssetFileCache::BytesBeside(const QSet<QString>& hashes) const {
    qint64 bytes = 0;
    for (const QFileInfo& file : QDir(m_folder).entryInfoList(QDir::Files | QDir::Hidden, QDir::NoSort))
        if (!hashes.contains(file.fileName()))
            bytes += file.size();
    return bytes;
}

QString AssetFileCache::LastCatalog() const {
    const auto hash = QString::fromLatin1(ReadFile(m_folder + '/' + LastCatalogFile).value_or(QByteArray()));
    return IsSha256(hash) ? hash : QString();
}

void AssetFileCache::SetLastCatalog(const QString& sha256) const {
    if (LastCatalog() != sha256 && !ReplaceFile(m_folder + '/' + LastCatalogFile, sha256.toLatin1()))
        Log::Warning("AssetDelivery", "The next start will need the asset host.");
}

} // namespace Dravelin
