#pragma once

#include "assets/AssetDeliveryService.h"
#include "assets/AssetEntryWarmup.h"
#include "media/entry/PreparedPlayerCardPool.h"
#include "services/hub/ServiceHub.h"

namespace Dravelin {

/// What is loaded at sign-in, before the main page opens: a preceding warm-up, the pictures that stay in memory for the
/// whole run, and the reserve of player cards.
class PublicAssetEntryWarmup : public Component, public IAssetEntryWarmup, public IAssetEntryWarmupProgress {
    Q_OBJECT
    REFERENCE(Dravelin::ServiceHub, hub)
    /// A component that is an IAssetEntryWarmup.
    REFERENCE(QObject, previousWarmup)
    /// Passed over where the host has none, or does not give it.
    SETTING(QStringList, imageKeys, {})
    /// By its path, such as "Table/cards/GameCard": the reserve outlives the scene, and any template declared in it.
    SETTING(QString, playerCardTemplate, {})
    SETTING(int, preparedPlayerCards, 18)

public:
    bool IsReady() const override;
    Task<> PrepareAsync(AssetDeliveryService* assets, CancellationToken waiter) override;

    float Progress() const override { return m_progress; }
    QMetaObject::Connection OnProgressChanged(QObject* receiver, std::function<void(float)> handler) override;

signals:
    void ProgressChanged(float progress);

protected:
    /// Begins the reserve of cards, which takes half a second of frames.
    void OnStarted() override;

private:
    PreparedPlayerCardPool* Reserve() const;
    Task<> LoadPicturesAsync(AssetDeliveryService* assets, CancellationToken waiter);
    IAssetEntryWarmup* Previous() const;
    void SetProgress(float value);
    void ReportRetained(int loaded, int total) { SetProgress(0.1f + (total > 0 ? 0.85f * loaded / total : 0)); }

    QPointer<PreparedPlayerCardPool> m_pool;
    QPointer<AssetDeliveryService> m_preparedService;
    QStringList m_deliveredKeys;
    float m_progress = 0;
};

} // namespace Dravelin
