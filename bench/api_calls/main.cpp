// 1,000 small calls, one after the other, through ApiClient and through bare libcurl on a thread of its own.

#include "api/ApiClient.h"
#include "localserver/LocalServers.h"
#include "localserver/https/BackendClock.h"
#include "tests/support/TestStage.h"

#include <QThread>
#include <benchmark/benchmark.h>
#include <curl/curl.h>

#include <future>
#include <semaphore>

using namespace Dravelin;

namespace {

constexpr int Calls = 1000;
constexpr auto Path = "services/Small";

/// The local servers on a thread of their own, so that they take nothing from the main thread.
class Backend : public QThread {
public:
    Backend() {
        start();
        options = m_ready.get_future().get();
    }
    ~Backend() override {
        quit();
        wait();
    }

    ApiOptions options;

private:
    void run() override {
        Local::LocalServers servers;
        servers.Https().Route("GET", Path,
                              Local::WithTimeToken([](const Local::Request&) { return Local::Response::Text("1"); }));
        m_ready.set_value(FromJson<ApiOptions>(servers.clientSettings["api"]));
        exec();
    }

    std::promise<ApiOptions> m_ready;
};

/// One handle on one kept connection, with no pin to check. The caller hands over each call and waits for its end.
class BareClient {
public:
    BareClient(const QString& url, const QString& timeToken) {
        for (const QString& header :
             {QString("Accept: application/json"), "Token: " + timeToken, QString("TokenUser: token")})
            m_headers = curl_slist_append(m_headers, qPrintable(header));
        curl_easy_setopt(m_handle, CURLOPT_URL, qPrintable(url));
        curl_easy_setopt(m_handle, CURLOPT_HTTPHEADER, m_headers);
        curl_easy_setopt(m_handle, CURLOPT_SSL_VERIFYPEER, 0L);
        curl_easy_setopt(m_handle, CURLOPT_SSL_VERIFYHOST, 0L);
        curl_easy_setopt(m_handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(m_handle, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(m_handle, CURLOPT_WRITEFUNCTION, +[](char*, size_t, size_t count, void*) { return count; });
    }
    ~BareClient() {
        curl_easy_cleanup(m_handle);
        curl_slist_free_all(m_headers);
    }

    int Run() {
        std::counting_semaphore<> asked(0);
        std::counting_semaphore<> answered(0);
        int succeeded = 0;
        const std::jthread worker([&] {
            for (int call = 0; call < Calls; ++call) {
                asked.acquire();
                succeeded += curl_easy_perform(m_handle) == CURLE_OK;
                answered.release();
            }
        });
        for (int call = 0; call < Calls; ++call) {
            asked.release();
            answered.acquire();
        }
        return succeeded;
    }

private:
    CURL* m_handle = curl_easy_init();
    curl_slist* m_headers = nullptr;
};

template <class T>
T RunToEnd(Task<T> task) {
    const Completion<T> outcome = Share(std::move(task));
    while (!outcome.IsDone())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return outcome.Result();
}

Task<int> CallThroughClient(ApiClient* api) {
    int succeeded = 0;
    for (int call = 0; call < Calls; ++call)
        succeeded += (co_await api->GetAsync(Path)).IsSuccess();
    co_return succeeded;
}

double MillisecondsOf(const std::function<int()>& calls) {
    QElapsedTimer timer;
    timer.start();
    if (calls() != Calls)
        throw std::runtime_error("A call failed.");
    return double(timer.nsecsElapsed()) / 1e6;
}

void SmallCalls(benchmark::State& state) {
    const Backend backend;
    const auto api = std::make_shared<ApiClient>(backend.options.endpoints[0], backend.options, [] { return "token"; });
    const QString timeToken = RunToEnd(api->GetServiceTokenAsync()).Value();
    BareClient bare(api->SelectedHost() + Path, timeToken);

    double bestBare = std::numeric_limits<double>::max();
    double bestClient = bestBare;
    for (auto _ : state) {
        bestBare = std::min(bestBare, MillisecondsOf([&] { return bare.Run(); }));
        bestClient = std::min(bestClient, MillisecondsOf([&] { return RunToEnd(CallThroughClient(api.get())); }));
    }
    state.counters["bare_ms"] = bestBare;
    state.counters["client_ms"] = bestClient;
    state.counters["ratio"] = bestClient / bestBare;
}
BENCHMARK(SmallCalls)->Iterations(15)->Unit(benchmark::kMillisecond);

} // namespace
