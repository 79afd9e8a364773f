#pragma once

#include "core/Throttle.h"
#include "media/AssetSource.h"
#include "media/pictures/DeliveredSpriteView.h"
#include "media/pictures/ScrollClips.h"

namespace Dravelin {

/// Has its sprite view show a key only while the picture is scrolled into sight, so that a long list holds leases
/// for the rows on screen alone. It waits for the asset service by itself.
class VisibleCatalogSpriteView : public Component {
    Q_OBJECT
    Q_PROPERTY(QString key READ Key WRITE Bind)
    REFERENCE(Dravelin::DeliveredSpriteView, view)
    /// Whether the player hears of a picture that cannot be loaded. The log always does.
    SETTING(bool, tellsFailures, true)

public:
    void Configure(DeliveredSpriteView* target);
    void SetSource(AssetSource value);
    Q_INVOKABLE void Bind(const QString& value);
    Q_INVOKABLE void Clear();
    /// Gives the picture back and keeps the key.
    void Reset();

    QString Key() const { return m_key; }
    std::exception_ptr LastError() const { return m_lastError; }

protected:
    virtual QString LogTag() const { return "CatalogImage"; }
    virtual QString FailureMessage() const { return "خطا در بارگذاری تصویر؛ دوباره تلاش کنید."; }

    void OnShown() override { CheckAfterLayout(); }
    void OnFrame() override;
    void OnHidden() override { Reset(); }
    void OnDestroyed() override { Clear(); }

private:
    void CheckAfterLayout();
    void Check();
    Task<> LoadAsync(AssetDeliveryService* service);

    AssetSource m_source;
    ScrollClips m_clips;
    QString m_key;
    /// A load was started since the picture last came into sight.
    bool m_visible = false;
    Throttle m_nextCheck{0.1};
    RoutineHandle m_firstCheck;
    std::exception_ptr m_lastError;
};

class AchievementIconView : public VisibleCatalogSpriteView {
    Q_OBJECT

protected:
    QString LogTag() const override { return "AchievementImage"; }
    QString FailureMessage() const override { return "خطا در بارگذاری تصویر دستاورد؛ دوباره تلاش کنید."; }
};

/// A picture whose key the scene gives, bound anew whenever it is shown.
class ProfileMenuArtwork : public VisibleCatalogSpriteView {
    Q_OBJECT
    SETTING(QString, catalogKey, {})

public:
    void Configure(DeliveredSpriteView* target, const QString& key);

protected:
    void OnShown() override;
};

} // namespace Dravelin
