#pragma once

#include "assets/catalog/AssetManifest.h"
#include "core/Task.h"

#include <QHash>

#include <deque>
#include <list>

namespace Dravelin {

class IAssetCatalogSession;

/// The assets in memory and those on their way there. Each is loaded once for all who claim it; a load that loses its
/// last claim is cancelled, and a loaded asset that does becomes idle and stays while there is room. Owned by the
/// asset service; main thread only.
class AssetPool : public std::enable_shared_from_this<AssetPool> {
    struct Slot;

public:
    /// One share in an asset, loaded or not.
    class Claim {
    public:
        Claim() = default;
        Claim(Claim&&) = default;
        Claim& operator=(Claim other);
        ~Claim();

        explicit operator bool() const { return bool(m_slot); }
        Completion<> Loaded() const;
        const Asset& Get() const;

    private:
        friend class AssetPool;

        std::weak_ptr<AssetPool> m_pool;
        std::shared_ptr<Slot> m_slot;
    };

    AssetPool(std::shared_ptr<IAssetCatalogSession> session, int maxConcurrentLoads, qint64 idleBudget);
    /// Cancels the loads and frees every asset, claimed or not.
    ~AssetPool();

    Claim Take(const AssetCatalogEntry& entry);
    void EvictIdle() { EvictIdleDownTo(0); }
    /// For so long, an asset is freed as soon as it loses its last claim.
    void SuspendIdleRetention(double seconds);

    int ClaimCount() const { return m_claimCount; }
    int IdleCount() const { return int(m_idle.size()); }

private:
    void Release(const std::shared_ptr<Slot>& slot);
    void Remove(const std::shared_ptr<Slot>& slot);
    void EvictIdleDownTo(qint64 bytes);
    void StartWaitingLoads();
    Task<> LoadAsync(std::shared_ptr<Slot> slot);

    const std::shared_ptr<IAssetCatalogSession> m_session;
    const qint64 m_idleBudget;
    int m_freeLoads;
    bool m_isStartingLoads = false;
    QHash<std::pair<QString, int>, std::shared_ptr<Slot>> m_slots;
    std::deque<std::shared_ptr<Slot>> m_waiting;
    /// The one that has been idle longest comes first.
    std::list<std::shared_ptr<Slot>> m_idle;
    qint64 m_idleBytes = 0;
    double m_retainIdleFrom = 0;
    int m_claimCount = 0;
};

} // namespace Dravelin
