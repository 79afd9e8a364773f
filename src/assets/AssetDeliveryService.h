#pragma once

#include "assets/AssetDeliveryOptions.h"
#include "assets/AssetDeliveryProgress.h"
#include "assets/AssetLease.h"
#include "assets/catalog/AssetCatalogRegistry.h"

#include <QObject>

namespace Dravelin {

class IAssetDeliveryBackend;
template <class T>
class RetainedAssetSet;

/// Loads catalogued art by semantic key, such as "avatar/12", and hands out leases on it. Nothing is downloaded until
/// somebody asks. Owned by the service hub; main thread only.
class AssetDeliveryService : public QObject {
    Q_OBJECT

public:
    /// Throws when the backend is missing or the options are not valid.
    AssetDeliveryService(AssetDeliveryOptions options, std::shared_ptr<IAssetDeliveryBackend> backend);
    ~AssetDeliveryService() override;

    /// Starts the preparation, or joins the one under way: catalogue, manifest and required downloads. After a failure
    /// the next call tries again. Cancelling ends only the wait.
    Task<> EnsureReadyAsync(CancellationToken token = {});
    bool IsReady() const { return bool(m_pool); }
    AssetDeliveryProgress Progress() const { return m_progress; }
    /// None until the service is ready.
    const AssetCatalogRegistry* Registry() const { return m_registry.get(); }

    /// T is Sprite, EmojiAnimation or VideoClip. Waits for the service to be ready, and does not wait at all for an
    /// asset that is in memory.
    template <class T>
    Task<AssetLease<T>> AcquireAsync(QString key, CancellationToken token = {}) {
        co_return AssetLease<T>(co_await ClaimAsync(std::move(key), KindOf<T>(), std::move(token)));
    }

    /// Keeps these pictures loaded for as long as the service lives. The first call fixes the plan.
    Task<> PrepareRetainedAssetsAsync(QStringList keys, CancellationToken token = {});
    int RetainedAssetCount() const;
    bool RetainedAssetsReady() const;

    /// Frees the assets that have no lease; under memory pressure none is kept for the next 30 seconds either.
    void TrimIdleCache(bool memoryPressure);
    /// Cancels all work and frees every asset. The service is never ready again.
    void Dispose();

    /// The leases handed out, and those being waited for.
    int LeaseCount() const { return m_pool ? m_pool->ClaimCount() : 0; }
    int IdleCount() const { return m_pool ? m_pool->IdleCount() : 0; }

signals:
    void ProgressChanged(Dravelin::AssetDeliveryProgress progress);
    void RetainedProgressChanged(int loaded, int total);

private:
    Task<> PrepareAsync();
    Task<AssetPool::Claim> ClaimAsync(QString key, AssetKind kind, CancellationToken token);
    void Report(AssetDeliveryProgress progress);

    const AssetDeliveryOptions m_options;
    const std::shared_ptr<IAssetDeliveryBackend> m_backend;
    /// Cancelled before the service is gone: a task that finds its token live may still use `this`.
    CancellationSource m_lifetime;
    std::optional<Completion<>> m_preparation;
    AssetDeliveryProgress m_progress;
    std::shared_ptr<const AssetCatalogRegistry> m_registry;
    std::shared_ptr<AssetPool> m_pool;
    std::unique_ptr<RetainedAssetSet<Sprite>> m_retained;
};

} // namespace Dravelin
