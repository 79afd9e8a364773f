#include "media/entry/PublicAssetEntryWarmup.h"

#include "core/Concurrently.h"
#include "engine/scene/Stage.h"
#include "media/video/HomeVideoAssetOwner.h"

#include <QScopeGuard>

namespace Dravelin {

QML_COMPONENT(PublicAssetEntryWarmup)

namespace {

constexpr double PatienceSeconds = 10;

} // namespace

void PublicAssetEntryWarmup::OnStarted() {
    if (hub && hub->IsAssetDeliveryEnabled())
        Forget(Reserve()->PrepareAsync());
}

PreparedPlayerCardPool* PublicAssetEntryWarmup::Reserve() const {
    QQmlComponent* card = playerCardTemplate.isEmpty() ? nullptr : Stage::Current().Template(playerCardTemplate);
    return PreparedPlayerCardPool::GetOrCreate(card, preparedPlayerCards, hub->PublicAssetIdentity());
}

bool PublicAssetEntryWarmup::IsReady() const {
    return m_preparedService && m_pool && m_pool->IsPrepared() &&
           (m_deliveredKeys.isEmpty() || m_preparedService->RetainedAssetsReady()) &&
           (!previousWarmup || (Previous() && Previous()->IsReady()));
}

Task<> PublicAssetEntryWarmup::PrepareAsync(AssetDeliveryService* assets, CancellationToken waiter) {
    if (!hub || !assets || hub->AssetDelivery() != assets)
        throw std::logic_error("Entry warmup requires the current public asset service.");
    ThrowIfCancelled(waiter);
    if (IsReady() && m_preparedService == assets) {
        SetProgress(1);
        co_return;
    }
    if (previousWarmup && !Previous())
        throw std::logic_error("Invalid preceding entry warmup.");

    const auto throwIfAbandoned = [self = QPointer(this), waiter] {
        if (waiter.stop_requested() || !self || !self->hub || !self->m_preparedService)
            throw OperationCancelled();
    };
    HomeVideoAssetOwner::GetOrCreate(hub, assets);
    m_preparedService = assets;
    const auto following =
        connect(assets, &AssetDeliveryService::RetainedProgressChanged, this, &PublicAssetEntryWarmup::ReportRetained);
    const QScopeGuard stopFollowing([following] { disconnect(following); });

    SetProgress(0);
    if (Previous())
        co_await Previous()->PrepareAsync(assets, waiter);
    co_await assets->EnsureReadyAsync(waiter);
    throwIfAbandoned();

    m_deliveredKeys = imageKeys;
    m_deliveredKeys.removeIf([assets](const QString& key) { return !assets->Registry()->Contains(key); });
    ReportRetained(assets->RetainedAssetCount(), int(m_deliveredKeys.size()));
    m_pool = Reserve();
    std::vector<Task<>> preparations;
    preparations.push_back(m_pool->PrepareAsync(waiter));
    if (!m_deliveredKeys.isEmpty())
        preparations.push_back(LoadPicturesAsync(assets, waiter));
    co_await WhenAll(std::move(preparations));
    throwIfAbandoned();
    SetProgress(1);
}

/// Without one that cannot be had now the game goes on: it is asked for again when it is shown.
Task<> PublicAssetEntryWarmup::LoadPicturesAsync(AssetDeliveryService* assets, CancellationToken waiter) {
    const QPointer self(this);
    const auto patience = CancellationSource::LinkedTo({waiter});
    Timer limit;
    limit.Start(PatienceSeconds, [&patience] { patience.Cancel(); });
    try {
        co_await assets->PrepareRetainedAssetsAsync(m_deliveredKeys, patience.Token());
    } catch (const std::exception& error) {
        ThrowIfCancelled(waiter);
        Log::Warning("AssetWarmup", QString("The entry pictures are incomplete. ") + error.what());
        if (self)
            m_deliveredKeys.clear();
    }
}

QMetaObject::Connection PublicAssetEntryWarmup::OnProgressChanged(QObject* receiver,
                                                                  std::function<void(float)> handler) {
    return connect(this, &PublicAssetEntryWarmup::ProgressChanged, receiver, std::move(handler));
}

IAssetEntryWarmup* PublicAssetEntryWarmup::Previous() const {
    return previousWarmup == this ? nullptr : dynamic_cast<IAssetEntryWarmup*>(previousWarmup.get());
}

void PublicAssetEntryWarmup::SetProgress(float value) {
    m_progress = std::clamp(value, 0.0f, 1.0f);
    emit ProgressChanged(m_progress);
}

} // namespace Dravelin
