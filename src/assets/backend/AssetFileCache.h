#pragma once

#include <QSet>
#include <QString>

#include <optional>

namespace Dravelin {

struct AssetFile;

/// A folder of files, each named by the SHA-256 of its content, and a note of which is the last catalogue. Any thread
/// may use it.
class AssetFileCache {
public:
    explicit AssetFileCache(QString folder) : m_folder(std::move(folder)) {}

    QString PathOf(const QString& sha256) const;
    /// By its size alone; `Read` is what verifies.
    bool Holds(const AssetFile& file) const;
    /// None when the file is missing or damaged.
    std::optional<QByteArray> Read(const QString& sha256, qint64 maxBytes) const;
    /// Answers false, and keeps nothing, when the content has another hash. Throws when it cannot be written.
    [[nodiscard]] bool Store(const QString& sha256, const QByteArray& content) const;
    /// Removes the files of earlier catalogues, and what an interrupted write left behind.
    void KeepOnly(const QSet<QString>& hashes) const;
    /// What that would set free.
    qint64 BytesBeside(const QSet<QString>& hashes) const;
    /// The hash of the last catalogue that was there with all it requires; empty when there is none.
    QString LastCatalog() const;
    void SetLastCatalog(const QString& sha256) const;

private:
    QString m_folder;
};

} // namespace Dravelin
