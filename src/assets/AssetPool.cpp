/*
 * Loads each asset once for all its claimants and keeps unclaimed ones within a memory budget.
 * Take finds or creates a slot and queues new ones, StartWaitingLoads starts them while places are
 * free, and each finished load frees its place and calls it again. When the last claim goes,
 * Release either moves the slot to the idle list or removes it. A slot in the map without claims
 * is therefore idle and has its asset.
 */
#include "assets/AssetPool.h"

#include "assets/backend/AssetDeliveryBackend.h"
#include "core/Time.h"

#include <QScopedValueRollback>

namespace Dravelin {

namespace {

struct AssetLoadAbandoned : OperationCancelled {
    const char* what() const noexcept override { return "Asset load no longer has an owner."; }
};

// Catalogue entries with the same address and type share one slot, whatever their keys.
std::pair<QString, int> IdentityOf(const AssetCatalogEntry& entry) {
    return {entry.Address, int(entry.AssetType)};
}

} // namespace

struct AssetPool::Slot {
    AssetCatalogEntry entry;
    std::optional<Asset> asset;
    Completion<> loaded;
    CancellationSource load;
    int claims = 0;
    /// Valid while it has an asset and no claim.
    std::list<std::shared_ptr<Slot>>::iterator placeAmongIdle;

    // Waiters are failed before the load is cancelled, so they get this error and not whatever the
    // cancelled load ends with.
    void Abandon() {
        asset.reset();
        if (!loaded.IsDone())
            loaded.TryFail(std::make_exception_ptr(AssetLoadAbandoned()));
        load.Cancel();
    }
};

// Taken by value: the share held before ends up in `other` and is released when that is destroyed.
AssetPool::Claim& AssetPool::Claim::operator=(Claim other) {
    std::swap(m_pool, other.m_pool);
    std::swap(m_slot, other.m_slot);
    return *this;
}

AssetPool::Claim::~Claim() {
    // An empty or moved-from claim has no pool, so a share is given back only once. A claim may
    // also outlive the pool.
    if (const auto pool = m_pool.lock())
        pool->Release(m_slot);
}

Completion<> AssetPool::Claim::Loaded() const {
    return m_slot->loaded;
}

const Asset& AssetPool::Claim::Get() const {
    if (!m_slot || !m_slot->asset)
        throw std::logic_error("AssetLease is disposed.");
    return *m_slot->asset;
}

AssetPool::AssetPool(std::shared_ptr<IAssetCatalogSession> session, int maxConcurrentLoads, qint64 idleBudget)
    : m_session(std::move(session)), m_idleBudget(idleBudget), m_freeLoads(maxConcurrentLoads) {}

AssetPool::~AssetPool() {
    for (const auto& slot : std::as_const(m_slots))
        slot->Abandon();
}

AssetPool::Claim AssetPool::Take(const AssetCatalogEntry& entry) {
    std::shared_ptr<Slot>& slot = m_slots[IdentityOf(entry)];
    if (!slot) {
        slot = std::make_shared<Slot>(entry);
        m_waiting.push_back(slot);
    } else if (slot->claims == 0) {
        // Leaves the idle list, so its bytes no longer count and it cannot be evicted while
        // claimed.
        m_idleBytes -= MemoryOf(*slot->asset);
        m_idle.erase(slot->placeAmongIdle);
    }
    ++slot->claims;
    ++m_claimCount;

    Claim claim;
    claim.m_pool = weak_from_this();
    // Copied before loads start: a load that fails at once removes the map entry to which `slot`
    // refers.
    claim.m_slot = slot;
    StartWaitingLoads();
    return claim;
}

void AssetPool::SuspendIdleRetention(double seconds) {
    m_retainIdleFrom = Time::Real() + seconds;
}

void AssetPool::Release(const std::shared_ptr<Slot>& slot) {
    --m_claimCount;
    if (--slot->claims > 0)
        return;
    if (!slot->asset || Time::Real() < m_retainIdleFrom)
        return Remove(slot);
    slot->placeAmongIdle = m_idle.insert(m_idle.end(), slot);
    m_idleBytes += MemoryOf(*slot->asset);
    // With a budget of 48 MB and 40 MB idle, adding 10 MB makes 50, so the oldest goes. An asset
    // larger than the whole budget ends up evicting itself.
    EvictIdleDownTo(m_idleBudget);
}

void AssetPool::Remove(const std::shared_ptr<Slot>& slot) {
    // After a failure, a later asker may already have begun anew under the same identity.
    if (const auto identity = IdentityOf(slot->entry); m_slots.value(identity) == slot)
        m_slots.remove(identity);
    slot->Abandon();
}

void AssetPool::EvictIdleDownTo(qint64 bytes) {
    while (m_idleBytes > bytes) {
        // Subtracted first, because Remove drops the asset whose size is needed here. The list
        // entry is popped last, since Remove works on a reference to it.
        m_idleBytes -= MemoryOf(*m_idle.front()->asset);
        Remove(m_idle.front());
        m_idle.pop_front();
    }
}

void AssetPool::StartWaitingLoads() {
    // A load that ends without waiting comes back here; the loop that started it goes on in its place.
    if (m_isStartingLoads)
        return;
    const QScopedValueRollback starting(m_isStartingLoads, true);
    while (m_freeLoads > 0 && !m_waiting.empty()) {
        const std::shared_ptr<Slot> slot = std::move(m_waiting.front());
        m_waiting.pop_front();
        // Slots that lost their last claim while queued are dropped here without using up a place.
        if (!slot->load.IsCancelled())
            Forget(LoadAsync(slot));
    }
}

Task<> AssetPool::LoadAsync(std::shared_ptr<Slot> slot) {
    // The pool may be destroyed during the load. The weak pointer reveals that, while the local
    // session and slot stay alive.
    const std::weak_ptr<AssetPool> self = weak_from_this();
    const auto session = m_session;
    --m_freeLoads;
    try {
        Asset asset = co_await session->LoadAsync(slot->entry, slot->load.Token());
        // A result that arrives after the slot was abandoned is discarded.
        if (!slot->load.IsCancelled()) {
            slot->asset = std::move(asset);
            slot->loaded.TrySet();
        }
    } catch (...) {
        slot->loaded.TryFail(std::current_exception());
    }
    if (self.expired())
        co_return;
    if (!slot->asset)
        Remove(slot);
    // The place is returned only when the load has really ended, so a cancelled load still counts
    // until then.
    ++m_freeLoads;
    StartWaitingLoads();
}

} // namespace Dravelin
