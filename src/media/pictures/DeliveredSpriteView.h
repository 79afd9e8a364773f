#pragma once

#include "engine/scene/Component.h"
#include "media/AssetRequest.h"

namespace Dravelin {

/// Shows one delivered picture on one image, and holds its lease for as long as it does. Otherwise it shows the
/// fallback. Hiding it gives the picture back.
class DeliveredSpriteView : public Component {
    Q_OBJECT
    ELEMENT(target)
    Q_PROPERTY(bool isLoaded READ IsLoaded NOTIFY published)
    SETTING(QImage, fallback, {})
    SETTING(QString, generatedMarker, {})

public:
    static constexpr auto GeneratedPreviewMarker = "dravelin.asset-delivery.preview-card.v1";

    void Configure(QQuickItem* image, const QImage& fallbackSprite, bool generatedPreview = false);
    /// Drops the load in flight and the picture shown.
    void Clear();
    void ShowFallback() { setPicture(target, fallback); }

    /// Loads `key` and shows it, unless `canApply` then says no. A binding that was cleared or replaced meanwhile ends
    /// quietly: an error is always that of the present one. An inactive view loads nothing.
    Task<> BindAsync(AssetDeliveryService* service, QString key, CancellationToken cancellationToken = {},
                     std::function<bool()> canApply = {});

    /// Empty while nothing is bound.
    QString CurrentKey() const { return m_currentKey; }
    bool IsLoaded() const { return bool(m_lease); }
    qint64 BindingVersion() const { return m_generation; }
    bool IsGeneratedPreview() const { return generatedMarker == GeneratedPreviewMarker; }

protected:
    void OnCreated() override { ShowFallback(); }
    void OnHidden() override { Clear(); }
    void OnDestroyed() override { Clear(); }

private:
    AssetRequest m_request;
    AssetLease<Sprite> m_lease;
    qint64 m_generation = 0;
    QString m_currentKey;
};

} // namespace Dravelin
