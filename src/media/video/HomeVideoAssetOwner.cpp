/*
 * Holds the asset service and the two home clips on an element of its own under the stage's design
 * area. GetOrCreate builds the owner once and then returns that instance, PrepareAsync loads the
 * clips through it, and Release disposes the clips before the service.
 */
#include "media/video/HomeVideoAssetOwner.h"

#include "core/Scope.h"
#include "engine/scene/Stage.h"
#include "services/hub/ServiceHub.h"

namespace Dravelin {

std::shared_ptr<AssetDeliveryService> HomeVideoAssetOwner::FindRetainedService(const QString& environment) {
    // Another environment gets null, so a hub is not handed a service made for a different one.
    return instance && instance->identity == environment ? instance->service : nullptr;
}

HomeVideoAssetOwner& HomeVideoAssetOwner::GetOrCreate(ServiceHub* hub, AssetDeliveryService* assets) {
    if (!hub || !assets || assets != hub->AssetDelivery())
        throw std::logic_error("Home video requires the current public-asset service.");
    const QString environment = hub->PublicAssetIdentity();
    if (instance) {
        // The instance stays with the environment it was built for; a request for another one
        // throws instead of exchanging the service under loaded clips.
        if (instance->identity != environment)
            throw std::logic_error("Restart the application before changing the retained video environment.");
        return *instance;
    }

    // A service that the hub was lent is not the hub's to hand over.
    auto kept = ServiceHub::FindRetainedService(environment);
    if (!kept) {
        kept = hub->TransferPublicAssetLifetime();
        // From here on the hub's lookup is answered by this owner, which now holds the service.
        ServiceHub::FindRetainedService = FindRetainedService;
    }

    auto* holder = new QQuickItem(Stage::Current().DesignArea());
    holder->setObjectName("Zentar Retained Home Videos");
    auto* owner = addComponent<HomeVideoAssetOwner>(holder);
    owner->identity = environment;
    owner->service = std::move(kept);
    owner->retained.emplace(assets, QStringList{"home-video/0", "home-video/1"});
    return *owner;
}

Task<QList<VideoClip>> HomeVideoAssetOwner::PrepareAsync(CancellationToken waiter) {
    const Scope preparation(this, waiter);
    co_await preparation(retained->PrepareAsync(waiter));
    co_return retained->GetAssets();
}

void HomeVideoAssetOwner::Release() {
    if (retained)
        retained->Dispose();
    if (service)
        service->Dispose();
}

void HomeVideoAssetOwner::ReleaseIdleArtwork() {
    if (service)
        service->TrimIdleCache(true);
}

} // namespace Dravelin
