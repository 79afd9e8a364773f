#include "media/pictures/VisibleCatalogSpriteView.h"

#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(VisibleCatalogSpriteView)
QML_COMPONENT(AchievementIconView)

void VisibleCatalogSpriteView::Configure(DeliveredSpriteView* target) {
    Clear();
    view = target;
}

void VisibleCatalogSpriteView::SetSource(AssetSource value) {
    Reset();
    m_source = std::move(value);
}

void VisibleCatalogSpriteView::Bind(const QString& value) {
    Reset();
    m_key = value;
    CheckAfterLayout();
}

void VisibleCatalogSpriteView::Clear() {
    Reset();
    m_key.clear();
}

bool VisibleCatalogSpriteView::Load() {
    AssetDeliveryService* service = FindReadyAssets(m_source);
    if (service)
        Forget(LoadAsync(service));
    return service;
}

QString VisibleCatalogSpriteView::FailureMessage() const {
    return m_key.startsWith("sticker/") ? "خطا در بارگذاری استیکر؛ دوباره تلاش کنید."
                                        : "خطا در بارگذاری تصویر؛ دوباره تلاش کنید.";
}

void VisibleCatalogSpriteView::Unload() {
    if (std::exchange(m_lastError, nullptr))
        emit published();
    if (view)
        view->Clear();
}

Task<> VisibleCatalogSpriteView::LoadAsync(AssetDeliveryService* service) {
    const QPointer self(this);
    try {
        co_await view->BindAsync(service, m_key);
    } catch (const std::exception& error) {
        if (!self || !view)
            co_return;
        view->Clear();
        m_lastError = std::current_exception();
        emit published();
        Log::Warning(LogArea(), QString("Image unavailable: %1 (%2).").arg(m_key, ErrorTypeName(error)));

        static Throttle nextToast(3);
        if (tellsFailures && nextToast.Pass())
            Toast::Show(FailureMessage());
    }
}

} // namespace Dravelin
