#include "tests/localsupport/LocalServersTest.h"

#include "engine/Setting.h"

namespace Dravelin {

LocalServersTest::LocalServersTest() {
    Https().KeepRequests();
    Setting<ApiOptions>() = servers->ClientApiOptions();
}

// Requests that are still under way fail now, instead of ending in the next test.
LocalServersTest::~LocalServersTest() {
    stage->ShowScene(nullptr);
    servers.reset();
    EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
}

} // namespace Dravelin
