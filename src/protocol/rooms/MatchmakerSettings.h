#pragma once

#include "core/Record.h"

namespace Dravelin {

/// Where a deployment's matchmaker listens; reached through `Setting<MatchmakerSettings>()`.
struct MatchmakerSettings {
    /// A host name or an address. With none there is no link.
    QString server;
    int port = 9998;

    RECORD(server, port | Within(1, 65535))
};

} // namespace Dravelin
