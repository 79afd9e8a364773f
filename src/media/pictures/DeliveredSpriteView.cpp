#include "media/pictures/DeliveredSpriteView.h"

namespace Dravelin {

QML_COMPONENT(DeliveredSpriteView)

void DeliveredSpriteView::Configure(QQuickItem* image, const QImage& fallbackSprite, bool generatedPreview) {
    Clear();
    target = image;
    fallback = fallbackSprite;
    generatedMarker = generatedPreview ? GeneratedPreviewMarker : "";
    ShowFallback();
}

void DeliveredSpriteView::Clear() {
    ++m_generation;
    m_currentKey.clear();
    m_request.Cancel();
    ShowFallback();
    const bool wasLoaded = IsLoaded();
    m_lease.Dispose();
    if (wasLoaded)
        emit published();
}

Task<> DeliveredSpriteView::BindAsync(AssetDeliveryService* service, QString key, CancellationToken cancellationToken,
                                      std::function<bool()> canApply) {
    if (!service)
        throw std::invalid_argument("service");
    if (key.trimmed().isEmpty())
        throw std::invalid_argument("An asset key is required.");
    Clear();
    if (!target)
        throw std::logic_error("The sprite view has no target image.");
    if (!IsActive())
        co_return;

    m_currentKey = key;
    AssetLease<Sprite> lease = co_await m_request.LoadAsync<Sprite>(service, key, cancellationToken);
    if (!lease || (canApply && !canApply()))
        co_return;
    m_lease = std::move(lease);
    setPicture(target, m_lease.Asset());
    emit published();
}

} // namespace Dravelin
