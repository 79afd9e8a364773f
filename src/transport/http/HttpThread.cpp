#include "transport/http/HttpThread.h"

#include <csignal>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Dravelin {

namespace {

constexpr long MaxConnectionsToOneHost = 6;
constexpr long MaxIdleConnections = 16;
constexpr int IdleWaitMs = 60'000;
/// When a name's address has been silent for too long, the library turns to the next one only as it is called again,
/// and does not ask for that.
constexpr int BusyWaitMs = 250;
/// By which the wall clock goes ahead while the machine sleeps. Less than that is a correction.
constexpr double ShortestSleepSeconds = 5;

/// Writing to a connection that the server has closed must be an error, not the end of the process.
void BlockBrokenPipeSignal() {
    sigset_t signalSet;
    sigemptyset(&signalSet);
    sigaddset(&signalSet, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signalSet, nullptr);
}

/// A server that acknowledges nothing for so long is gone. Over HTTP/2 further requests would join the connection to
/// it, and wait in vain, as long as another one is still waiting there.
int EndOnSilence(void*, curl_socket_t socket, curlsocktype) {
    constexpr unsigned LongestSilenceMs = 20'000;
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &LongestSilenceMs, sizeof LongestSilenceMs);
    return CURL_SOCKOPT_OK;
}

/// Otherwise the system goes on delivering a request that timed out, and the server carries out a purchase whose
/// outcome the player has looked at already. One that is cancelled, or under way as the process ends, still arrives.
int CloseConnection(void* isPerforming, curl_socket_t socket) {
    if (*static_cast<const bool*>(isPerforming)) {
        constexpr linger AtOnce{.l_onoff = 1, .l_linger = 0};
        setsockopt(socket, SOL_SOCKET, SO_LINGER, &AtOnce, sizeof AtOnce);
    }
    return close(socket);
}

} // namespace

HttpThread& HttpThread::Of(const HttpRequest& request) {
    static HttpThread requests(Limits::ForRequests);
    if (!request.connectsOnly)
        return requests;
    static HttpThread connections(Limits::None);
    return connections;
}

HttpThread::HttpThread(Limits limits) {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    m_multi = curl_multi_init();
    if (limits == Limits::ForRequests) {
        curl_multi_setopt(m_multi, CURLMOPT_MAX_HOST_CONNECTIONS, MaxConnectionsToOneHost);
        curl_multi_setopt(m_multi, CURLMOPT_MAXCONNECTS, MaxIdleConnections);
    }
    m_thread = std::jthread([this](std::stop_token stop) { Run(stop); });
}

HttpThread::~HttpThread() {
    m_thread.request_stop();
    curl_multi_wakeup(m_multi);
    m_thread.join();
    BlockBrokenPipeSignal();
    for (const auto& [handle, transfer] : m_running)
        curl_multi_remove_handle(m_multi, handle);
    curl_multi_cleanup(m_multi);
}

void HttpThread::Start(std::shared_ptr<HttpTransfer> transfer) {
    {
        const std::scoped_lock lock(m_mutex);
        m_new.push_back(std::move(transfer));
    }
    curl_multi_wakeup(m_multi);
}

void HttpThread::Cancel(HttpTransfer& transfer) {
    transfer.cancelled = true;
    m_hasCancellations = true;
    curl_multi_wakeup(m_multi);
}

void HttpThread::Run(std::stop_token stop) {
    BlockBrokenPipeSignal();
    while (!stop.stop_requested()) {
        OpenNewTransfers();
        if (m_hasCancellations.exchange(false))
            EndCancelledTransfers();

        const size_t runningBefore = m_running.size();
        int count = 0;
        m_isPerforming = true;
        curl_multi_perform(m_multi, &count);
        m_isPerforming = false;
        while (const CURLMsg* message = curl_multi_info_read(m_multi, &count))
            End(message->easy_handle, message->data.result);

        // A transfer that ends hands its connection to a waiting one, but the poll does not always wake for that.
        if (m_running.size() == runningBefore || m_running.empty())
            curl_multi_poll(m_multi, nullptr, 0, m_running.empty() ? IdleWaitMs : BusyWaitMs, nullptr);
    }
}

void HttpThread::OpenNewTransfers() {
    std::vector<std::shared_ptr<HttpTransfer>> transfers;
    {
        const std::scoped_lock lock(m_mutex);
        transfers.swap(m_new);
    }
    for (std::shared_ptr<HttpTransfer>& transfer : transfers) {
        CURL* handle = transfer->cancelled ? nullptr : transfer->Open(TakeBlankHandle());
        curl_easy_setopt(handle, CURLOPT_SOCKOPTFUNCTION, &EndOnSilence);
        curl_easy_setopt(handle, CURLOPT_CLOSESOCKETFUNCTION, &CloseConnection);
        curl_easy_setopt(handle, CURLOPT_CLOSESOCKETDATA, &m_isPerforming);
        AvoidSilentConnections(handle);
        if (handle && curl_multi_add_handle(m_multi, handle) == CURLM_OK)
            m_running.emplace(handle, std::move(transfer));
        else
            transfer->Finish(CURLE_FAILED_INIT);
    }
}

void HttpThread::EndCancelledTransfers() {
    std::vector<CURL*> cancelled;
    for (const auto& [handle, transfer] : m_running) {
        if (transfer->cancelled)
            cancelled.push_back(handle);
    }
    for (CURL* handle : cancelled) {
        // Nothing is wrong with the connection.
        curl_easy_setopt(handle, CURLOPT_FORBID_REUSE, 0L);
        End(handle, CURLE_ABORTED_BY_CALLBACK);
    }
}

/// After a change of network the old connections are dead, but nobody says so. The library sends further requests over
/// an HTTP/2 one that has just let a request time out, unless it must not use what is older than that. Nor does it
/// count the time for which the machine sleeps and hears no server hang up.
void HttpThread::AvoidSilentConnections(CURL* handle) {
    const double lead = Time::ClockLead();
    if (lead - std::exchange(m_clockLead, lead) > ShortestSleepSeconds)
        m_lastSilence = Clock::now();
    if (!handle || !m_lastSilence)
        return;
    const auto since = std::chrono::duration_cast<std::chrono::seconds>(Clock::now() - *m_lastSilence);
    curl_easy_setopt(handle, CURLOPT_MAXLIFETIME_CONN, std::max(1L, long(since.count())));
}

void HttpThread::End(CURL* handle, CURLcode code) {
    const std::shared_ptr<HttpTransfer> transfer = m_running.extract(handle).mapped();
    if (code == CURLE_OK)
        transfer->KeepConnection();
    curl_multi_remove_handle(m_multi, handle);
    if (code == CURLE_OPERATION_TIMEDOUT)
        m_lastSilence = Clock::now();
    CurlHandle used = transfer->Finish(code);
    if (code == CURLE_OK) {
        curl_easy_reset(handle);
        m_spareHandle = std::move(used);
    }
}

} // namespace Dravelin
