#pragma once

#include "transport/http/HttpTransport.h"

namespace Dravelin {

/// A plain GET of a public file. An address on one of the backend's pinned hosts is checked by that host's pins, and
/// any other by the system's chain of trust.
HttpRequest DownloadRequest(const QString& address);

} // namespace Dravelin
