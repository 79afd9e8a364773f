#pragma once

#include "core/Task.h"

#include <QUrl>

namespace Dravelin {

/// The proxy that leads to a server, in the form "http://name:password@host:port"; empty where none does. All of the
/// game but the voice takes it: the environment's where one is set, else the desktop's, which may take seconds to tell.
/// Main thread only.
Completion<QString> FindProxy(const QUrl& server);

} // namespace Dravelin
