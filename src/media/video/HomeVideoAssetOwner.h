#pragma once

#include "assets/RetainedAssetSet.h"
#include "engine/scene/Component.h"

namespace Dravelin {

class ServiceHub;

/// Keeps the two home clips loaded, and with them the asset service, which it takes over from the hub. It stands
/// beside the scene and outlives it, so the hub of a reloaded scene finds the same service.
class HomeVideoAssetOwner : public Component {
    Q_OBJECT
    SCENE_INSTANCE(HomeVideoAssetOwner, instance)

public:
    static std::shared_ptr<AssetDeliveryService> FindRetainedService(const QString& environment);
    static HomeVideoAssetOwner& GetOrCreate(ServiceHub* hub, AssetDeliveryService* assets);

    /// The clips in the order of their keys.
    Task<QList<VideoClip>> PrepareAsync(CancellationToken waiter);
    void Release();
    void ReleaseIdleArtwork();
    int SuccessfulLoads() const { return retained ? retained->SuccessfulLoads() : 0; }

protected:
    void OnLowMemory() override { ReleaseIdleArtwork(); }
    void OnQuitting() override { Release(); }
    void OnDestroyed() override { Release(); }

private:
    std::shared_ptr<AssetDeliveryService> service;
    std::optional<RetainedAssetSet<VideoClip>> retained;
    QString identity;
};

} // namespace Dravelin
