#pragma once

#include <QList>
#include <QString>

#include <functional>

namespace Dravelin {

class AssetDeliveryService;

/// Where a view finds its asset service. An empty one stands for the service hub's, while delivery is enabled.
using AssetSource = std::function<AssetDeliveryService*()>;

AssetDeliveryService* FindAssets(const AssetSource& source = {});
/// None also while the service is not ready.
AssetDeliveryService* FindReadyAssets(const AssetSource& source = {});

/// The numbers, rising, of what the catalogue has of a kind, such as "emoji-preview/". None while it is not ready.
QList<int> DeliveredNumbers(const QString& prefix);

} // namespace Dravelin
