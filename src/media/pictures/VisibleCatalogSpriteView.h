#pragma once

#include "media/AssetSource.h"
#include "media/pictures/DeliveredSpriteView.h"
#include "media/pictures/SightLoader.h"

namespace Dravelin {

/// Has its sprite view show a key while the picture is scrolled into sight. It waits for the asset service by itself.
class VisibleCatalogSpriteView : public SightLoader {
    Q_OBJECT
    Q_PROPERTY(QString key READ Key WRITE Bind)
    /// The picture could not be loaded.
    Q_PROPERTY(bool hasFailed READ HasFailed NOTIFY published)
    REFERENCE(Dravelin::DeliveredSpriteView, view)
    /// Whether the player hears of a picture that cannot be loaded. The log always does.
    SETTING(bool, tellsFailures, true)

public:
    void Configure(DeliveredSpriteView* target);
    void SetSource(AssetSource value);
    Q_INVOKABLE void Bind(const QString& value);
    Q_INVOKABLE void Clear();

    QString Key() const { return m_key; }
    std::exception_ptr LastError() const { return m_lastError; }
    bool HasFailed() const { return m_lastError != nullptr; }

protected:
    virtual const char* LogArea() const { return "CatalogImage"; }
    virtual QString FailureMessage() const;

    QQuickItem* Target() const override { return view ? view->element() : nullptr; }
    bool CanLoad() const override { return view && view->IsActive() && !m_key.isEmpty(); }
    bool Load() override;
    void Unload() override;
    void OnDestroyed() override { Clear(); }

private:
    Task<> LoadAsync(AssetDeliveryService* service);

    AssetSource m_source;
    QString m_key;
    std::exception_ptr m_lastError;
};

class AchievementIconView : public VisibleCatalogSpriteView {
    Q_OBJECT

protected:
    const char* LogArea() const override { return "AchievementImage"; }
    QString FailureMessage() const override { return "خطا در بارگذاری تصویر دستاورد؛ دوباره تلاش کنید."; }
};

} // namespace Dravelin
