#pragma once

#include "assets/AssetDeliveryService.h"
#include "localserver/LocalServers.h"
#include "tests/support/TestStage.h"
#include "tests/support/assets/SampleArt.h"

namespace Dravelin {

/// For benchmarks: a stage whose settings lead to a local asset host with "avatar/0" and onwards.
class HostedPortraits : public TestStage {
public:
    static constexpr int Side = 256;
    static QString Key(int index) { return "avatar/" + QString::number(index); }

    explicit HostedPortraits(int count);

    /// A ready service, as a start of the client makes one.
    std::unique_ptr<AssetDeliveryService> Start();
    /// Sleeps in the event loop until the task ends, running no frames.
    static void Finish(Task<> task);

    SampleArt art;
    Local::LocalServers servers;
};

} // namespace Dravelin
