/*
 * Starts each test with the client's settings pointing at its own local servers, and takes the
 * servers down again at its end. The settings are read from what the running servers offer, so
 * they fit the ports in use.
 */
#include "tests/support/local/LocalServersTest.h"

#include "assets/AssetDeliveryOptions.h"
#include "assets/DevelopmentSettings.h"
#include "core/Setting.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/rooms/GameServers.h"

namespace Dravelin {

LocalServersTest::LocalServersTest() {
    Https().KeepRequests();
    // A fixed seed, so that the simulated games draw the same numbers in each run.
    servers->Get<Local::SimulatedGames>().seed = 1;
    Setting<ApiOptions>() = PatientApiOptions();
    ReadInto(servers->clientSettings["assets"], Setting<AssetDeliveryOptions>());
    ReadInto(servers->clientSettings["development"], Setting<DevelopmentSettings>());
}

// Requests that are still under way fail now, instead of ending in the next test.
LocalServersTest::~LocalServersTest() {
    // The scene goes before the servers, and the wait comes last, when requests can no longer be
    // answered.
    stage->ShowScene(nullptr);
    servers.reset();
    EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
}

Local::GameServers& LocalServersTest::Games() {
    return servers->Get<Local::GameServers>();
}

ApiOptions LocalServersTest::PatientApiOptions() const {
    auto options = FromJson<ApiOptions>(servers->clientSettings["api"]);
    options.requestTimeoutSeconds = options.probeTimeoutSeconds = 120;
    return options;
}

void LocalServersTest::Look(const QString& name) {
    // Passing time can start further loads, so one wait might not be enough. The three rounds let
    // 0.36 seconds pass in all.
    for (int round = 0; round < 3; ++round) {
        Advance(0.12);
        EXPECT_TRUE(WaitFor([] { return !BackgroundWork::Any(); }));
    }
    Picture(name);
}

} // namespace Dravelin
