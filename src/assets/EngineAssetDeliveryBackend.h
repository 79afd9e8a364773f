#pragma once

#include "assets/backend/AssetDeliveryBackend.h"

namespace Dravelin {

/// Delivers from an asset host over HTTP, through a verified cache in the data folder.
class EngineAssetDeliveryBackend : public IAssetDeliveryBackend {
public:
    static QString CacheFolder();

    /// Refuses a configuration meant for development unless DevelopmentSettings allows it.
    Task<std::shared_ptr<IAssetCatalogSession>> OpenAsync(AssetDeliveryOptions options, DownloadProgress report,
                                                          CancellationToken token) override;
};

} // namespace Dravelin
