#pragma once

#include <functional>

namespace Dravelin {

class AssetDeliveryService;

/// Where a view finds its asset service. An empty one stands for the service hub's, while delivery is enabled.
using AssetSource = std::function<AssetDeliveryService*()>;

AssetDeliveryService* FindAssets(const AssetSource& source = {});
/// None also while the service is not ready.
AssetDeliveryService* FindReadyAssets(const AssetSource& source = {});

} // namespace Dravelin
