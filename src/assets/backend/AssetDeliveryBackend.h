#pragma once

#include "assets/AssetDeliveryOptions.h"
#include "assets/catalog/AssetCatalogRegistry.h"
#include "core/Task.h"

namespace Dravelin {

/// An opened catalogue. Whoever awaits one of its tasks keeps it alive meanwhile.
class IAssetCatalogSession {
public:
    virtual ~IAssetCatalogSession() = default;

    virtual std::shared_ptr<const AssetCatalogRegistry> Registry() const = 0;
    /// Downloads the entry's file first if need be.
    virtual Task<Asset> LoadAsync(AssetCatalogEntry entry, CancellationToken token) = 0;
};

/// Where the asset service gets its files from.
class IAssetDeliveryBackend {
public:
    using DownloadProgress = std::function<void(qint64 downloadedBytes, qint64 totalBytes)>;

    virtual ~IAssetDeliveryBackend() = default;
    /// Brings the files with the required label onto the device first. It reports nothing when they all are there.
    virtual Task<std::shared_ptr<IAssetCatalogSession>> OpenAsync(AssetDeliveryOptions options, DownloadProgress report,
                                                                  CancellationToken token) = 0;
};

} // namespace Dravelin
