#pragma once

#include "core/Time.h"
#include "transport/http/HttpTransfer.h"

#include <mutex>
#include <thread>
#include <unordered_map>
#include <vector>

namespace Dravelin {

/// A thread on which transfers run, sharing their connections. It starts with the first transfer and ends with the
/// process.
class HttpThread {
public:
    /// There is one for all requests, and one for those that only connect: the other's limits on connections would take
    /// them back.
    static HttpThread& Of(const HttpRequest& request);
    ~HttpThread();

    /// Both may be called from any thread, and neither waits for the network.
    void Start(std::shared_ptr<HttpTransfer> transfer);
    void Cancel(HttpTransfer& transfer);

private:
    using Clock = std::chrono::steady_clock;

    enum class Limits { ForRequests, None };

    explicit HttpThread(Limits limits);

    void Run(std::stop_token stop);
    void OpenNewTransfers();
    void EndCancelledTransfers();
    void AvoidSilentConnections(CURL* handle);
    CurlHandle TakeBlankHandle() { return m_spareHandle ? std::move(m_spareHandle) : CurlHandle(curl_easy_init()); }
    void End(CURL* handle, CURLcode code);

    CURLM* m_multi;
    std::mutex m_mutex;
    std::vector<std::shared_ptr<HttpTransfer>> m_new;
    std::atomic<bool> m_hasCancellations = false;
    /// Time-outs close their connections during that, and cancellations do not.
    bool m_isPerforming = false;
    std::unordered_map<CURL*, std::shared_ptr<HttpTransfer>> m_running;
    /// The handle of the last transfer that ended well, reset: a new handle costs a tenth of a small call.
    CurlHandle m_spareHandle;
    /// A request timed out, or the machine woke up.
    std::optional<Clock::time_point> m_lastSilence;
    double m_clockLead = Time::ClockLead();
    std::jthread m_thread;
};

} // namespace Dravelin
