#pragma once

#include "assets/AssetDeliveryService.h"

namespace Dravelin {

/// The one load that a view is waiting for. A load that was cancelled or replaced, or whose view is gone, ends with
/// neither asset nor error, and its lease is released. Whoever gets either may rely on being alive and current.
class AssetRequest {
public:
    AssetRequest() = default;
    Q_DISABLE_COPY_MOVE(AssetRequest)
    ~AssetRequest() { Cancel(); }

    void Cancel() {
        if (const auto pending = m_pending.lock())
            pending->Cancel();
    }

    /// An empty lease means that the load went stale.
    template <class T>
    Task<AssetLease<T>> LoadAsync(AssetDeliveryService* service, QString key, CancellationToken token) {
        Cancel();
        const auto load = std::make_shared<CancellationSource>(CancellationSource::LinkedTo({token}));
        m_pending = load;
        try {
            AssetLease<T> lease = co_await service->AcquireAsync<T>(key, load->Token());
            if (!load->IsCancelled())
                co_return lease;
        } catch (...) {
            if (!load->IsCancelled())
                throw;
        }
        co_return AssetLease<T>();
    }

private:
    std::weak_ptr<CancellationSource> m_pending;
};

} // namespace Dravelin
