#include "transport/http/HttpTransport.h"

#include "transport/http/HttpThread.h"
#include "transport/http/Proxy.h"

#include <QDeadlineTimer>

namespace Dravelin {

namespace {

/// A name's first address gets half of it where there is a second one of the same kind.
constexpr std::chrono::seconds LongestConnecting{10};

/// Carries a transfer's progress to the main thread, with at most one report under way.
struct ProgressRelay {
    std::atomic<qint64> received = 0;
    std::atomic<qint64> total = 0;
    std::atomic<bool> isPosted = false;
};

/// `progress` lives until the transfer's answer is taken, and the queue hands that over after every report.
HttpProgress RelayToMainThread(const HttpProgress& progress) {
    return [&progress, relay = std::make_shared<ProgressRelay>()](qint64 received, qint64 total) {
        relay->received = received;
        relay->total = total;
        if (relay->isPosted.exchange(true))
            return;
        MainThread::Post([&progress, relay] {
            relay->isPosted = false;
            progress(relay->received, relay->total);
        });
    };
}

/// Always resumes its waiter through the main-thread queue, behind the progress reports.
struct RunTransfer : std::suspend_always {
    HttpThread& thread;
    std::shared_ptr<HttpTransfer> transfer;
    HttpResponse response;

    void await_suspend(std::coroutine_handle<> waiter) {
        transfer->finished = [this, waiter, work = BackgroundWork()](HttpResponse answer) {
            response = std::move(answer);
            MainThread::Post([waiter, work] { waiter.resume(); });
        };
        thread.Start(transfer);
    }
    HttpResponse await_resume() { return std::move(response); }
};

bool IsSameOrigin(const QUrl& one, const QUrl& other) {
    const int usualPort = one.scheme() == "https" ? 443 : 80;
    return one.scheme() == other.scheme() && one.host() == other.host() && one.port(usualPort) == other.port(usualPort);
}

/// Turns `request` into the one that the answer redirects to; false when there is none that may be sent.
bool FollowRedirect(HttpRequest& request, const HttpResponse& response) {
    if (response.outcome != HttpOutcome::ProtocolError || response.redirectUrl.isEmpty() || request.redirectLimit <= 0)
        return false;
    const QUrl from(request.url);
    const QUrl to(response.redirectUrl);
    if (!to.isValid() || (to.scheme() != "https" && to.scheme() != from.scheme()))
        return false;

    if (response.status != 307 && response.status != 308) {
        request.verb = "GET";
        request.body.clear();
        request.headers.remove("Content-Type");
    }
    if (!IsSameOrigin(from, to)) {
        if (!request.body.isEmpty())
            return false;
        request.credentials.clear();
    }
    request.url = response.redirectUrl;
    --request.redirectLimit;
    return true;
}

} // namespace

Task<HttpResponse> SendHttp(HttpRequest request, CancellationToken token, HttpProgress progress) {
    using namespace std::chrono;
    HttpThread& thread = HttpThread::Of(request);
    try {
        while (true) {
            request.proxy = co_await WaitOrCancel(FindProxy(QUrl(request.url)), token);
            const QDeadlineTimer deadline(request.timeout);
            const auto transfer = std::make_shared<HttpTransfer>(request);
            if (progress)
                transfer->progressed = RelayToMainThread(progress);
            const std::stop_callback onCancel(token, [&] { thread.Cancel(*transfer); });
            HttpResponse response = co_await RunTransfer{.thread = thread, .transfer = transfer};

            ThrowIfCancelled(token);
            if (!FollowRedirect(request, response))
                co_return response;
            if (request.timeout > 0ms)
                request.timeout = std::max(1ms, milliseconds(deadline.remainingTime()));
        }
    } catch (const OperationCancelled&) {
        co_return HttpResponse{.outcome = HttpOutcome::Cancelled, .error = "The request was cancelled."};
    }
}

Task<HttpResponse> ConnectTo(QString host, int port, CancellationToken token) {
    QUrl server;
    server.setScheme("http");
    // Lists of servers may be padded with blanks.
    server.setHost(host.trimmed());
    server.setPort(port);
    return SendHttp({.url = server.toString(QUrl::FullyEncoded), .timeout = LongestConnecting, .connectsOnly = true},
                    std::move(token));
}

} // namespace Dravelin
