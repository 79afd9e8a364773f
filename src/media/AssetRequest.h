#pragma once

#include "assets/AssetDeliveryService.h"
#include "core/Scope.h"

namespace Dravelin {

/// The one load that a view is waiting for. A load that was cancelled or replaced, or whose view is gone, ends with
/// neither asset nor error, and its lease is released. Whoever gets either may rely on being alive and current.
class AssetRequest {
public:
    void Cancel() { m_load.End(); }

    /// An empty lease means that the load went stale.
    template <class T>
    Task<AssetLease<T>> LoadAsync(AssetDeliveryService* service, QString key, CancellationToken token) {
        Cancel();
        if (token.stop_requested())
            co_return AssetLease<T>();
        const Scope load = m_load.Begin(token);
        try {
            co_return co_await load(service->AcquireAsync<T>(key, load.Token()));
        } catch (...) {
            if (!load.IsOver())
                throw;
        }
        co_return AssetLease<T>();
    }

private:
    LoadScope m_load;
};

} // namespace Dravelin
