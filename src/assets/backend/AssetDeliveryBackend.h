#pragma once

#include "assets/AssetDeliveryOptions.h"
#include "assets/catalog/AssetManifest.h"
#include "core/Task.h"

namespace Dravelin {

/// An opened catalogue. Whoever awaits one of its tasks keeps it alive meanwhile.
class IAssetCatalogSession {
public:
    using DownloadProgress = std::function<void(qint64 downloadedBytes, qint64 totalBytes)>;

    virtual ~IAssetCatalogSession() = default;

    virtual Task<AssetManifest> ReadManifestAsync(CancellationToken token) = 0;
    /// Brings the files with the required label onto the device. It reports nothing when they all are there.
    virtual Task<> DownloadRequiredAsync(DownloadProgress report, CancellationToken token) = 0;
    /// Downloads the entry's file first if need be.
    virtual Task<Asset> LoadAsync(AssetCatalogEntry entry, CancellationToken token) = 0;
};

/// Where the asset service gets its files from.
class IAssetDeliveryBackend {
public:
    virtual ~IAssetDeliveryBackend() = default;
    virtual Task<std::shared_ptr<IAssetCatalogSession>> OpenAsync(AssetDeliveryOptions options,
                                                                  CancellationToken token) = 0;
};

} // namespace Dravelin
