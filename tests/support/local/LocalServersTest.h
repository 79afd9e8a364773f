#pragma once

#include "api/ApiOptions.h"
#include "localserver/LocalServers.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {

namespace Local {
class GameServers;
}

/// A scene test with the local servers running in it, on free ports, and the client's settings leading to them. The
/// servers run on the test's own thread whenever it waits, so it may look into them and change them at any time.
///
/// While an answer is held by `Fault::Late` the clock stands still, as for any running request: wait with `WaitFor`.
class LocalServersTest : public SceneTest {
public:
    LocalServersTest();
    ~LocalServersTest() override;

    /// It remembers its requests.
    Local::HttpServer& Https() { return servers->Https(); }
    /// The lobby, the rooms and the matchmaker.
    Local::GameServers& Games();
    /// The way to the servers, with long time-outs: those run on the wall clock, and a busy test answers late.
    ApiOptions PatientApiOptions() const;
    /// Waits for the pictures that are being loaded, and takes one of the screen.
    void Look(const QString& name);

    std::unique_ptr<Local::LocalServers> servers = std::make_unique<Local::LocalServers>();
};

} // namespace Dravelin
