#pragma once

#include "core/Task.h"
#include "transport/http/HttpRequest.h"

namespace Dravelin {

/// `total` is 0 when the server does not tell it.
using HttpProgress = std::function<void(qint64 received, qint64 total)>;

/// Sends a request, exactly once, on the transport's own thread. Every ending is an outcome, a cancellation too: the
/// task never throws. `progress` is called on the main thread, and never after the task has ended.
Task<HttpResponse> SendHttp(HttpRequest request, CancellationToken token = {}, HttpProgress progress = {});

/// Connects for whoever speaks another protocol, by the way that HTTP takes: through the same proxy, and over whichever
/// of the name's addresses answers first. The response has the connection, or tells why there is none.
Task<HttpResponse> ConnectTo(QString host, int port, CancellationToken token = {});

} // namespace Dravelin
