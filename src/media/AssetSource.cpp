#include "media/AssetSource.h"

#include "assets/AssetDeliveryService.h"
#include "services/hub/ServiceHub.h"

namespace Dravelin {

AssetDeliveryService* FindAssets(const AssetSource& source) {
    if (source)
        return source();
    const ServiceHub* hub = ServiceHub::Instance;
    return hub && hub->IsAssetDeliveryEnabled() ? hub->AssetDelivery() : nullptr;
}

AssetDeliveryService* FindReadyAssets(const AssetSource& source) {
    AssetDeliveryService* service = FindAssets(source);
    return service && service->IsReady() ? service : nullptr;
}

QList<int> DeliveredNumbers(const QString& prefix) {
    const AssetDeliveryService* assets = FindReadyAssets();
    QList<int> numbers;
    for (const AssetCatalogEntry& entry : assets ? assets->Registry()->Entries() : QList<AssetCatalogEntry>()) {
        if (entry.Key.startsWith(prefix))
            numbers.append(entry.Key.mid(prefix.size()).toInt());
    }
    std::ranges::sort(numbers);
    return numbers;
}

} // namespace Dravelin
