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

    /// Asks the host which catalogue is current, and downloads that one unless it is cached.
    Task<> OpenAsync(CancellationToken token);

    Task<AssetManifest> ReadManifestAsync(CancellationToken token) override;
    Task<> DownloadRequiredAsync(DownloadProgress report, CancellationToken token) override;
    Task<Asset> LoadAsync(AssetCatalogEntry entry, CancellationToken token) override;

private:
    struct Source {
        QUrl url;
        qint64 maxBytes = 0;
        /// Empty for the hash file, which is neither checked nor cached.
        QString sha256;
    };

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
    QHash<QString, AssetFile> m_files;
};

} // namespace Dravelin
