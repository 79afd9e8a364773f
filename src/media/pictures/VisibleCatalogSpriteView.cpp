#include "media/pictures/VisibleCatalogSpriteView.h"

#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(VisibleCatalogSpriteView)
QML_COMPONENT(AchievementIconView)
QML_COMPONENT(ProfileMenuArtwork)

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

void VisibleCatalogSpriteView::Reset() {
    m_visible = false;
    m_lastError = nullptr;
    if (view)
        view->Clear();
}

void VisibleCatalogSpriteView::OnFrame() {
    if (!m_firstCheck.IsRunning() && m_nextCheck.Pass())
        Check();
}

// A new row has neither its parent nor its place before the frame's layout: until then all rows seem to be in sight.
void VisibleCatalogSpriteView::CheckAfterLayout() {
    if (!IsActive() || m_key.isEmpty() || m_firstCheck.IsRunning())
        return;
    m_firstCheck = After(EndOfFrame(), [this] {
        m_clips.Collect(view ? view->element() : nullptr);
        Check();
    });
}

void VisibleCatalogSpriteView::Check() {
    if (!view || !view->IsActive() || m_key.isEmpty())
        return;
    if (m_clips.IsInView(*view->element()) == m_visible)
        return;
    if (m_visible) {
        Reset();
    } else if (AssetDeliveryService* service = FindReadyAssets(m_source)) {
        m_visible = true;
        Forget(LoadAsync(service));
    }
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
        Log::Warning(QString("[%1] Image unavailable: %2 (%3).").arg(LogTag(), m_key, ErrorTypeName(error)));

        static Throttle nextToast(3);
        if (tellsFailures && Toast::Instance && nextToast.Pass())
            Toast::Show(FailureMessage());
    }
}

void ProfileMenuArtwork::Configure(DeliveredSpriteView* target, const QString& key) {
    VisibleCatalogSpriteView::Configure(target);
    catalogKey = key;
    if (IsActive())
        Bind(key);
}

void ProfileMenuArtwork::OnShown() {
    if (!catalogKey.isEmpty())
        Bind(catalogKey);
}

} // namespace Dravelin
