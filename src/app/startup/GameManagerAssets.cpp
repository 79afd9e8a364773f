#include "app/startup/GameManager.h"
#include "assets/AssetDeliveryService.h"
#include "assets/AssetEntryWarmup.h"
#include "services/hub/ServiceHub.h"
#include "shell/UIManager.h"

namespace Dravelin {

Task<bool> GameManager::PrepareAccountAssetsAsync(Entry entry, QPointer<ServiceHub> hub) {
    AssetEntryError.reset();
    if (!hub->IsAssetDeliveryEnabled())
        co_return true;

    const QPointer self(this);
    const auto waiter = std::make_shared<CancellationSource>();
    assetEntryWait = waiter;
    const auto endWait = qScopeGuard([&] {
        if (self && assetEntryWait == waiter)
            assetEntryWait.reset();
    });
    const auto isCurrent = [&] {
        return self && IsCustomizationEntryCurrent(entry) && hub && hub == ServiceHub::Instance && hub->IsActive() &&
               assetEntryWait == waiter;
    };
    const auto showDownload = [&](const AssetDeliveryProgress& progress) {
        if (isCurrent())
            ShowAssetEntryProgress(progress);
    };
    const auto showWarmup = [&](float share) {
        if (isCurrent())
            ShowLoaderStep("Preparing game assets...", 0.95 + 0.04 * std::clamp(share, 0.0f, 1.0f));
    };
    // Both progress handlers end with this object, and so with the task.
    QObject listener;

    try {
        const QPointer<AssetDeliveryService> assets = hub->AssetDelivery();
        if (!assets && hub->AssetDeliveryConfigurationError())
            std::rethrow_exception(hub->AssetDeliveryConfigurationError());
        if (!assets)
            throw std::runtime_error("Asset delivery is enabled but not configured.");
        connect(assets, &AssetDeliveryService::ProgressChanged, &listener, showDownload);
        showDownload(assets->Progress());
        co_await assets->EnsureReadyAsync(waiter->Token());
        if (!isCurrent())
            co_return false;
        if (!assets->IsReady())
            throw std::runtime_error("Asset preparation did not reach readiness.");

        IAssetEntryWarmup* warmup = hub->AssetEntryWarmup();
        if (!warmup)
            co_return true;
        if (auto* reporting = dynamic_cast<IAssetEntryWarmupProgress*>(warmup)) {
            reporting->OnProgressChanged(&listener, showWarmup);
            showWarmup(reporting->Progress());
        }
        co_await warmup->PrepareAsync(assets, waiter->Token());
        if (!isCurrent())
            co_return false;
        if (!warmup->IsReady())
            throw std::runtime_error("Public asset warmup did not reach readiness.");
        co_return true;
    } catch (const std::exception& error) {
        if (isCurrent())
            ShowAssetEntryError(entry.version, error.what(), dynamic_cast<const AssetStorageException*>(&error));
        co_return false;
    }
}

void GameManager::ShowAssetEntryProgress(const AssetDeliveryProgress& progress) {
    const bool isDownloading = progress.Phase == AssetDeliveryPhase::Downloading;
    const double share = progress.Phase == AssetDeliveryPhase::Ready ? 1 : progress.Fraction();
    ShowLoaderStep(isDownloading ? "Downloading game assets..." : "Checking game assets...", 0.9 + 0.05 * share);
}

bool GameManager::IsAssetDeliveryReadyForEntry() const {
    ServiceHub* hub = ServiceHub::Instance;
    if (!hub || !hub->IsActive())
        return false;
    if (!hub->IsAssetDeliveryEnabled())
        return true;
    return hub->AssetDelivery() && hub->AssetDelivery()->IsReady() &&
           (!hub->AssetEntryWarmup() || hub->AssetEntryWarmup()->IsReady());
}

void GameManager::ShowAssetEntryError(qint64 version, const QString& error, bool isDeviceFull) {
    if (!IsAccountEntryCurrent(version))
        return;
    AssetEntryError = error;
    Log::Error("AssetDelivery", "Account entry preparation failed: " + error);
    if (isDeviceFull)
        return StopEntryAt(UIManager::instance->panelDeviceFull);
    StopEntryWithNotice("دریافت فایل‌های بازی انجام نشد؛ دوباره تلاش کنید.");
}

void GameManager::EndAssetEntryWait() {
    if (const auto waiter = std::exchange(assetEntryWait, nullptr))
        waiter->Cancel();
    AssetEntryError.reset();
}

} // namespace Dravelin
