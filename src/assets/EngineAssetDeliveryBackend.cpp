#include "assets/EngineAssetDeliveryBackend.h"

#include "assets/DevelopmentSettings.h"
#include "assets/backend/HostedCatalogSession.h"
#include "core/Files.h"
#include "core/Setting.h"

namespace Dravelin {

QString EngineAssetDeliveryBackend::CacheFolder() {
    return DataFolder() + "/Assets";
}

Task<std::shared_ptr<IAssetCatalogSession>>
EngineAssetDeliveryBackend::OpenAsync(AssetDeliveryOptions options, DownloadProgress report, CancellationToken token) {
    if (!Setting<DevelopmentSettings>().editor) {
        if (options.LocalEditorOnly)
            throw std::logic_error("This asset-delivery configuration is enabled only for the local Editor preview.");
        if (options.IsLoopbackCatalog())
            throw std::logic_error("Loopback catalogs are not a device or release configuration.");
    }
    const auto session = std::make_shared<HostedCatalogSession>(options, CacheFolder());
    co_await session->OpenAsync(std::move(report), token);
    co_return session;
}

} // namespace Dravelin
