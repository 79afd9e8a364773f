#include "tests/localsupport/LocalServersTest.h"

#include "assets/DevelopmentSettings.h"
#include "engine/Setting.h"

namespace Dravelin {

LocalServersTest::LocalServersTest() {
    Https().KeepRequests();
    Setting<ApiOptions>() = servers->ClientApiOptions();
    Setting<AssetDeliveryOptions>() = servers->Assets().ClientOptions();
    Setting<DevelopmentSettings>().editor = true;
}

// Requests that are still under way fail now, instead of ending in the next test.
LocalServersTest::~LocalServersTest() {
    stage->ShowScene(nullptr);
    servers.reset();
    EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
}

} // namespace Dravelin
