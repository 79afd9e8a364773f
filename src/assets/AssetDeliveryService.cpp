/*
 * Brings up asset delivery on first demand and then serves claims from a pool. Callers share a
 * single preparation, which opens a backend session and takes the registry and the pool from it; a
 * claim waits for that, looks up its key and waits for the pool to load the entry. The lifetime
 * token ties it together: Dispose cancels it, and work that resumes after a wait checks it before
 * touching members.
 */
#include "assets/AssetDeliveryService.h"

#include "assets/RetainedAssetSet.h"
#include "assets/backend/AssetDeliveryBackend.h"

namespace Dravelin {

namespace {

constexpr double MemoryPressureSeconds = 30;

} // namespace

// The backend is tested before the options, so a missing one is reported even if both are wrong.
AssetDeliveryService::AssetDeliveryService(AssetDeliveryOptions options, std::shared_ptr<IAssetDeliveryBackend> backend)
    : m_options(std::move(options)), m_backend(std::move(backend)) {
    if (!m_backend)
        throw std::invalid_argument("backend");
    m_options.Validate();
}

AssetDeliveryService::~AssetDeliveryService() {
    Dispose();
}

Task<> AssetDeliveryService::EnsureReadyAsync(CancellationToken token) {
    const CancellationToken lifetime = m_lifetime.Token();
    ThrowIfCancelled(lifetime);
    ThrowIfCancelled(token);
    if (!m_options.Enabled)
        throw AssetDeliveryException("Asset delivery is disabled.");
    if (IsReady())
        co_return;

    // A finished preparation without a pool has failed, so a new one is started; one still running
    // is joined.
    if (!m_preparation || m_preparation->IsDone())
        m_preparation = Share(PrepareAsync());
    // The caller's token goes to the wait alone, so one caller giving up does not stop the
    // preparation for the others.
    co_await WaitOrCancel(*m_preparation, token);
    ThrowIfCancelled(lifetime);
}

Task<> AssetDeliveryService::PrepareAsync() {
    const CancellationToken lifetime = m_lifetime.Token();
    const auto backend = m_backend;
    try {
        Report({AssetDeliveryPhase::CheckingCatalog});
        const auto report = [this, lifetime](qint64 downloaded, qint64 total) {
            if (!lifetime.stop_requested())
                Report({AssetDeliveryPhase::Downloading, downloaded, total});
        };
        const auto session = co_await backend->OpenAsync(m_options, report, lifetime);
        // The service may have been disposed, or be gone, after the wait; the local token can
        // still be asked.
        ThrowIfCancelled(lifetime);

        m_registry = session->Registry();
        // Set last, because IsReady tests the pool and the registry must be there by then.
        m_pool = std::make_shared<AssetPool>(session, m_options.MaxConcurrentLoads, m_options.IdleCacheBytes);
    } catch (...) {
        // On disposal this throws the cancellation instead, so that no failure is reported through
        // a service that may no longer exist.
        ThrowIfCancelled(lifetime);
        Report({AssetDeliveryPhase::Failed, m_progress.DownloadedBytes, m_progress.TotalBytes});
        throw;
    }
    Report({AssetDeliveryPhase::Ready, m_progress.DownloadedBytes, m_progress.TotalBytes});
}

Task<AssetPool::Claim> AssetDeliveryService::ClaimAsync(QString key, AssetKind kind, CancellationToken token) {
    const CancellationToken lifetime = m_lifetime.Token();
    co_await EnsureReadyAsync(token);

    const AssetCatalogEntry& entry = m_registry->Get(key);
    if (entry.AssetType != kind)
        throw AssetDeliveryException("Loaded asset does not match requested type: " + key);
    // The claim is held across the wait. If the wait is cancelled or the load fails, its
    // destructor gives the share back.
    AssetPool::Claim claim = m_pool->Take(entry);
    co_await WaitOrCancel(claim.Loaded(), token);
    ThrowIfCancelled(lifetime);
    co_return claim;
}

Task<> AssetDeliveryService::PrepareRetainedAssetsAsync(QStringList keys, CancellationToken token) {
    if (keys.isEmpty())
        throw std::invalid_argument("A retention plan is required.");
    // Sorted so that the comparison with an earlier plan ignores order: "b, a" is the same plan as
    // "a, b". It does not ignore duplicates, which are refused.
    keys.sort();
    const auto isBlank = [](const QString& key) { return key.trimmed().isEmpty(); };
    if (keys.removeDuplicates() > 0 || std::ranges::any_of(keys, isBlank))
        throw std::invalid_argument("Retention keys must be nonempty and unique.");

    co_await EnsureReadyAsync(token);
    // The whole plan is checked before any of it is loaded or fixed.
    for (const QString& key : std::as_const(keys))
        if (m_registry->Get(key).AssetType != AssetKind::Sprite)
            throw AssetDeliveryException("Only Sprite artwork belongs in the entry retention plan: " + key);

    if (!m_retained) {
        m_retained = std::make_unique<RetainedAssetSet<Sprite>>(this, keys, m_options.MaxConcurrentLoads);
        m_retained->OnProgress([this](int loaded, int total) {
            RunGuarded("retained progress", [&] { emit RetainedProgressChanged(loaded, total); });
        });
    } else if (m_retained->Keys() != keys) {
        throw std::logic_error("Restart the application before changing its retained artwork plan.");
    }
    co_await m_retained->PrepareAsync(token);
}

int AssetDeliveryService::RetainedAssetCount() const {
    return m_retained ? m_retained->SuccessfulLoads() : 0;
}

bool AssetDeliveryService::RetainedAssetsReady() const {
    return m_retained && m_retained->IsReady();
}

void AssetDeliveryService::TrimIdleCache(bool memoryPressure) {
    if (!m_pool)
        return;
    m_pool->EvictIdle();
    if (memoryPressure)
        m_pool->SuspendIdleRetention(MemoryPressureSeconds);
}

void AssetDeliveryService::Dispose() {
    // Cancelled first, so that anything woken by the steps below already finds the service ended.
    // The destructor may repeat all this after an explicit call, when there is nothing left to
    // reset.
    m_lifetime.Cancel();
    if (m_preparation)
        m_preparation->TryCancel();
    m_retained.reset();
    m_pool.reset();
    m_registry.reset();
}

void AssetDeliveryService::Report(AssetDeliveryProgress progress) {
    // Stored before the signal, so a handler that reads Progress() sees the new state.
    m_progress = progress;
    RunGuarded("asset progress", [&] { emit ProgressChanged(progress); });
}

} // namespace Dravelin
