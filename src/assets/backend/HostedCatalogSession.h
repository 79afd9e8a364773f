#pragma once

#include "assets/backend/AssetDeliveryBackend.h"
#include "assets/backend/AssetFileCache.h"
#include "assets/catalog/AssetCatalog.h"

#include <QUrl>

namespace Dravelin {

class PinnedCertificateHandler;

/// A catalogue on an asset host. The host's hash file vouches for the catalogue and the catalogue for every other
/// file; nothing is used, from the host or from the cache, before its hash was checked. Reading, hashing and decoding
/// happen off the main thread.
class HostedCatalogSession : public IAssetCatalogSession {
public:
    HostedCatalogSession(AssetDeliveryOptions options, const QString& cacheFolder);

    /// Asks the host which catalogue is current, and downloads what it requires and is not cached. Until all that is
    /// there, the last one stays in use.
    Task<> OpenAsync(IAssetDeliveryBackend::DownloadProgress report, CancellationToken token);

    std::shared_ptr<const AssetCatalogRegistry> Registry() const override { return m_registry; }
    Task<Asset> LoadAsync(AssetCatalogEntry entry, CancellationToken token) override;

private:
    struct Source {
        QUrl url;
        qint64 maxBytes = 0;
        /// Empty for the hash file, which is neither checked nor cached.
        QString sha256;
    };

    Task<QString> AskForCatalogAsync(double patienceSeconds, CancellationToken token);
    Task<> ReadCatalogAsync(QString hash, CancellationToken token);
    Task<> DownloadRequiredAsync(IAssetDeliveryBackend::DownloadProgress report, CancellationToken token);
    QSet<QString> CurrentFiles() const;
    Task<> RemoveOtherFilesAsync();
    const AssetFile& FileAt(const QString& address) const;
    Source SourceOf(const AssetFile& file) const;

    /// Gives `decode` the content, from the cache when it is there and whole.
    template <class Result>
    Task<Result> ReadAsync(Source source, std::function<Result(const QByteArray&)> decode, CancellationToken token);
    Task<QByteArray> DownloadAsync(Source source, CancellationToken token);
    Task<QByteArray> DownloadOnceAsync(Source source, CancellationToken token);

    AssetDeliveryOptions m_options;
    QUrl m_catalogUrl;
    AssetFileCache m_cache;
    std::shared_ptr<const PinnedCertificateHandler> m_pins;
    QString m_catalog;
    QHash<QString, AssetFile> m_files;
    std::shared_ptr<const AssetCatalogRegistry> m_registry;
};

} // namespace Dravelin
