#pragma once

#include "core/Record.h"

namespace Dravelin {

/// Where a deployment's clan chat listens; reached through `Setting<ClanChatSettings>()`.
struct ClanChatSettings {
    /// A host name or an address. With none there is no link.
    QString server;
    int port = 9000;

    RECORD(server, port | Within(1, 65535))
};

} // namespace Dravelin
