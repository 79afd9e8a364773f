#include "tests/support/assets/HostedPortraits.h"

#include "assets/DevelopmentSettings.h"
#include "assets/EngineAssetDeliveryBackend.h"
#include "core/Setting.h"
#include "localserver/assets/AssetHost.h"

namespace Dravelin {

HostedPortraits::HostedPortraits(int count) {
    for (int index = 0; index < count; ++index)
        art.Put(Key(index) + ".png", PngOf(SamplePortrait(index, Side)));
    servers.Get<Local::AssetHost>().Publish(art.Folder());
    ReadInto(servers.clientSettings["assets"], Setting<AssetDeliveryOptions>());
    ReadInto(servers.clientSettings["development"], Setting<DevelopmentSettings>());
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
