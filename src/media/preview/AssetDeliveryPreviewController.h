#pragma once

#include "media/pictures/DeliveredSpriteView.h"

namespace Dravelin {

/// The developers' screen for trying a local catalogue, with an asset service of its own. Its sample cards are the
/// sprite views below `cardsRoot`, one for each of `keys`. Outside development it only shows the backend's refusal.
class AssetDeliveryPreviewController : public Component {
    Q_OBJECT
    SETTING(QString, generatedMarker, {})
    /// When empty: the catalogue of the client's own settings, or else a plain server on loopback.
    SETTING(QString, catalogUrl, {})
    SETTING(QStringList, keys, {})
    ELEMENT(status)
    ELEMENT(progress)
    ELEMENT(retry)
    ELEMENT(toggleCards)
    ELEMENT(rebindSample)
    ELEMENT(cardsRoot)

public:
    static constexpr auto GeneratedPreviewMarker = "dravelin.asset-delivery.preview-scene.v1";

    Q_INVOKABLE void Retry();
    Q_INVOKABLE void ToggleCards();
    /// Binds the first card three times in a row; the last must stay.
    Q_INVOKABLE void RebindSample();

    bool IsGeneratedPreview() const { return generatedMarker == GeneratedPreviewMarker; }
    AssetDeliveryService* Service() const { return m_service.get(); }

protected:
    void OnShown() override { Retry(); }
    void OnHidden() override { StopPreview(); }
    void OnDestroyed() override { StopPreview(); }

private:
    AssetDeliveryOptions Options() const;
    QList<DeliveredSpriteView*> Views() const { return componentsInChildren<DeliveredSpriteView>(cardsRoot); }
    void StopPreview();
    Task<> RunAsync();
    Task<> BindCardsAsync();
    Task<> RebindRapidlyAsync(bool withAllCards);
    /// Shows how `work` ended, if its run is still the current one.
    Task<> ObserveAsync(Task<> work, QString successText);
    void OnProgress(const AssetDeliveryProgress& value);

    std::unique_ptr<AssetDeliveryService> m_service;
    /// Cancelled when the run ends, and before this is gone.
    CancellationSource m_lifetime;
};

} // namespace Dravelin
