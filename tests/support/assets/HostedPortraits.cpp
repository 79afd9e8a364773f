#include "tests/support/assets/HostedPortraits.h"

#include "assets/DevelopmentSettings.h"
#include "assets/EngineAssetDeliveryBackend.h"
#include "core/Setting.h"

namespace Dravelin {

HostedPortraits::HostedPortraits(int count) {
    for (int index = 0; index < count; ++index)
        art.Put(Key(index) + ".png", PngOf(SamplePortrait(index, Side)));
    servers.Assets().Publish(art.Folder());
    Setting<AssetDeliveryOptions>() = servers.Assets().ClientOptions();
    Setting<DevelopmentSettings>().editor = true;
}

std::unique_ptr<AssetDeliveryService> HostedPortraits::Start() {
    auto service = std::make_unique<AssetDeliveryService>(Setting<AssetDeliveryOptions>(),
                                                          std::make_shared<EngineAssetDeliveryBackend>());
    Finish(service->EnsureReadyAsync());
    return service;
}

void HostedPortraits::Finish(Task<> task) {
    const auto outcome = Share(std::move(task));
    while (!outcome.IsDone())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    outcome.Result();
}

} // namespace Dravelin
