#include "media/preview/AssetDeliveryPreviewController.h"

#include "assets/EngineAssetDeliveryBackend.h"
#include "core/Concurrently.h"
#include "core/Setting.h"

namespace Dravelin {

QML_COMPONENT(AssetDeliveryPreviewController)

namespace {

constexpr auto LoopbackCatalog = "http://127.0.0.1:8080/Android/catalog_cust180-prototype-v1.json";

QString Mebibytes(qint64 bytes) {
    return QString::number(bytes / 1048576.0, 'f', 1);
}

} // namespace

void AssetDeliveryPreviewController::Retry() {
    StopPreview();
    m_lifetime = {};
    for (QQuickItem* button : {retry, toggleCards, rebindSample})
        setInteractable(button, false);
    setNumber(progress, 0);
    setText(status, "Preparing the local preview catalog...");
    Forget(ObserveAsync(RunAsync(), "Ready. Preview only; purchasing is disabled."));
}

void AssetDeliveryPreviewController::ToggleCards() {
    const bool open = !isShownItself(cardsRoot);
    setShown(cardsRoot, open);
    if (open)
        Forget(ObserveAsync(BindCardsAsync(), "Cards reopened. Preview only; purchasing is disabled."));
    else
        setText(status, "Cards closed. Their image leases have been released.");
}

void AssetDeliveryPreviewController::RebindSample() {
    if (!m_service || !m_service->IsReady() || Views().isEmpty() || keys.isEmpty())
        return;
    const bool wasClosed = !isShownItself(cardsRoot);
    show(cardsRoot);
    Forget(ObserveAsync(RebindRapidlyAsync(wasClosed),
                        QString("Rapid rebind finished; the first card shows %1.").arg(keys.first())));
}

AssetDeliveryOptions AssetDeliveryPreviewController::Options() const {
    const AssetDeliveryOptions& own = Setting<AssetDeliveryOptions>();
    AssetDeliveryOptions options{.Enabled = true, .CatalogUrl = catalogUrl, .AllowLocalHttp = true};
    if (catalogUrl.isEmpty()) {
        options.CatalogUrl = own.CatalogUrl.isEmpty() ? LoopbackCatalog : own.CatalogUrl;
        options.PinnedPublicKeyHashes = own.PinnedPublicKeyHashes;
    }
    return options;
}

void AssetDeliveryPreviewController::StopPreview() {
    m_lifetime.Cancel();
    for (DeliveredSpriteView* view : Views())
        view->Clear();
    m_service.reset();
}

Task<> AssetDeliveryPreviewController::RunAsync() {
    const CancellationToken run = m_lifetime.Token();
    m_service = std::make_unique<AssetDeliveryService>(Options(), std::make_shared<EngineAssetDeliveryBackend>());
    connect(m_service.get(), &AssetDeliveryService::ProgressChanged, this, &AssetDeliveryPreviewController::OnProgress);
    co_await m_service->EnsureReadyAsync(run);
    ThrowIfCancelled(run);

    setInteractable(toggleCards, true);
    setInteractable(rebindSample, true);
    if (isShownItself(cardsRoot))
        co_await BindCardsAsync();
}

Task<> AssetDeliveryPreviewController::BindCardsAsync() {
    const QList<DeliveredSpriteView*> views = Views();
    if (views.size() != keys.size())
        throw std::logic_error("Preview sample keys do not match the views.");
    std::vector<Task<>> bindings;
    for (qsizetype index = 0; index < views.size(); ++index)
        bindings.push_back(views[index]->BindAsync(m_service.get(), keys[index], m_lifetime.Token()));
    co_await WhenAll(std::move(bindings));
}

Task<> AssetDeliveryPreviewController::RebindRapidlyAsync(bool withAllCards) {
    std::vector<Task<>> bindings;
    if (withAllCards)
        bindings.push_back(BindCardsAsync());
    for (const QString& key : {QString("avatar/544"), QString("avatar/-300"), keys.first()})
        bindings.push_back(Views().first()->BindAsync(m_service.get(), key, m_lifetime.Token()));
    co_await WhenAll(std::move(bindings));
}

Task<> AssetDeliveryPreviewController::ObserveAsync(Task<> work, QString successText) {
    const CancellationToken run = m_lifetime.Token();
    try {
        co_await work;
        ThrowIfCancelled(run);
        setText(status, successText);
    } catch (const std::exception& error) {
        if (run.stop_requested())
            co_return;
        const QString type = ErrorTypeName(error);
        setText(status, QString("Preview failed (%1). Check the local catalog server, then retry.").arg(type));
        Log::Warning("AssetDeliveryPreview", QString("%1: %2").arg(type, error.what()));
    }
    setInteractable(retry, true);
}

void AssetDeliveryPreviewController::OnProgress(const AssetDeliveryProgress& value) {
    switch (value.Phase) {
    case AssetDeliveryPhase::Ready: return setNumber(progress, 1);
    case AssetDeliveryPhase::Downloading:
        setNumber(progress, value.Fraction());
        return setText(
            status,
            QString("Downloading: %1 / %2 MiB").arg(Mebibytes(value.DownloadedBytes), Mebibytes(value.TotalBytes)));
    case AssetDeliveryPhase::CheckingCatalog: return setText(status, "Catalog: CheckingCatalog");
    case AssetDeliveryPhase::Failed: return setText(status, "Catalog: Failed");
    }
}

} // namespace Dravelin
