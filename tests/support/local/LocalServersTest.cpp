#include "tests/support/local/LocalServersTest.h"

#include "assets/DevelopmentSettings.h"
#include "core/Setting.h"

namespace Dravelin {

LocalServersTest::LocalServersTest() {
    Https().KeepRequests();
    servers->Rigging().seed = 1;
    Setting<ApiOptions>() = PatientApiOptions();
    Setting<AssetDeliveryOptions>() = servers->Assets().ClientOptions();
    Setting<DevelopmentSettings>().editor = true;
}

// Requests that are still under way fail now, instead of ending in the next test.
LocalServersTest::~LocalServersTest() {
    stage->ShowScene(nullptr);
    servers.reset();
    EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
}

ApiOptions LocalServersTest::PatientApiOptions() const {
    ApiOptions options = servers->ClientApiOptions();
    options.requestTimeoutSeconds = options.probeTimeoutSeconds = 120;
    return options;
}

void LocalServersTest::Look(const QString& name) {
    for (int round = 0; round < 3; ++round) {
        Advance(0.12);
        EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
    }
    Picture(name);
}

} // namespace Dravelin
