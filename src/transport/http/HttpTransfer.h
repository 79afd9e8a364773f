#pragma once

#include "transport/http/HttpRequest.h"

#include <curl/curl.h>

#include <array>
#include <atomic>
#include <functional>

namespace Dravelin {

struct CurlCleanup {
    void operator()(CURL* handle) const { curl_easy_cleanup(handle); }
};
using CurlHandle = std::unique_ptr<CURL, CurlCleanup>;

/// One request and its answer on the wire; a redirect is a new transfer. `HttpThread` runs it, and everything but
/// `cancelled` belongs to that thread from then on.
class HttpTransfer {
public:
    explicit HttpTransfer(HttpRequest request) : m_request(std::move(request)) {}

    std::function<void(qint64 received, qint64 total)> progressed;
    std::function<void(HttpResponse)> finished;
    std::atomic<bool> cancelled = false;

    /// Sets up a blank handle and gives it to be run; null for a request that cannot be sent.
    CURL* Open(CurlHandle blank);
    /// Keeps the connection of a request that only connects. It is there until the handle no longer runs.
    void KeepConnection();
    /// Reports the answer, and gives the handle back.
    CurlHandle Finish(CURLcode code);

private:
    bool AddHeaders(const HttpHeaders& headers);
    bool MayStartSending();
    bool ReceiveHeader(QByteArrayView line);
    bool ReceiveBody(QByteArrayView bytes);
    long Status() const;
    QString ReasonOf(CURLcode code) const;
    bool Fail(HttpOutcome outcome, const QString& error);

    const HttpRequest m_request;
    HttpResponse m_response;
    qint64 m_announcedBytes = 0;
    qint64 m_bodyBytes = 0;
    qint64 m_headerBytes = 0;
    bool m_wasSent = false;
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> m_headers{nullptr, curl_slist_free_all};
    /// The library's own account of what went wrong.
    std::array<char, CURL_ERROR_SIZE> m_details{};
    CurlHandle m_handle;
};

} // namespace Dravelin
