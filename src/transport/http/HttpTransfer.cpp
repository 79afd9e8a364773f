#include "transport/http/HttpTransfer.h"

#include "transport/http/PinnedCertificateHandler.h"

#include <QRegularExpression>
#include <fcntl.h>
#include <openssl/ssl.h>
#include <poll.h>

namespace Dravelin {

namespace {

constexpr qint64 MaxHeaderBytes = 256 * 1024;
/// The page that comes with a redirect or a refusal may be longer than what was asked for.
constexpr qint64 MaxPageBytes = 1024 * 1024;
/// A request is never repeated on a connection that turns out to be dead, so idle ones are not kept for long.
constexpr long MaxIdleSeconds = 20;
/// Inside a function it would be destroyed before the thread that uses it has ended.
const QRegularExpression Times(R"( after \d+ m\w+( with .*)?)");

const X509* ServerCertificate(CURL* handle) {
    curl_tlssessioninfo* session = nullptr;
    if (curl_easy_getinfo(handle, CURLINFO_TLS_SSL_PTR, &session) != CURLE_OK ||
        session->backend != CURLSSLBACKEND_OPENSSL || !session->internals)
        return nullptr;
    return SSL_get0_peer_certificate(static_cast<SSL*>(session->internals));
}

/// Of the connection that a request is about to take. Older libraries name none, and never choose a closed one.
bool IsClosedByServer(CURL* handle) {
    pollfd connection{.fd = -1, .events = POLLRDHUP};
    curl_easy_getinfo(handle, CURLINFO_ACTIVESOCKET, &connection.fd);
    return poll(&connection, 1, 0) > 0;
}

} // namespace

CURL* HttpTransfer::Open(CurlHandle blank) {
    m_handle = std::move(blank);
    if (!m_handle || !AddHeaders(m_request.headers) || !AddHeaders(m_request.credentials) ||
        !AddHeaders({{"Expect", ""}}))
        return nullptr;

    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(m_handle.get(), option, value); };
    set(CURLOPT_URL, m_request.url.toUtf8().constData());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    // Of an address that names none.
    set(CURLOPT_DEFAULT_PROTOCOL, "https");
    set(CURLOPT_PROXY, m_request.proxy.toUtf8().constData());
    // The library would look for exemptions by itself.
    set(CURLOPT_NOPROXY, "");
    // What a proxy says about its connection is no answer of the server's.
    set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
    set(CURLOPT_HTTPHEADER, m_headers.get());
    if (m_request.verb == "POST") {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(m_request.body.size()));
        set(CURLOPT_POSTFIELDS, m_request.body.constData());
    }

    set(CURLOPT_ERRORBUFFER, m_details.data());
    set(CURLOPT_NOSIGNAL, 1L);
    // Otherwise cancelling a transfer waits for its name look-up, and holds up all the others.
    set(CURLOPT_QUICK_EXIT, 1L);
    set(CURLOPT_MAXAGE_CONN, MaxIdleSeconds);
    set(CURLOPT_TIMEOUT_MS, long(m_request.timeout.count()));
    if (const long stall = m_request.stallTimeout.count(); stall > 0) {
        set(CURLOPT_CONNECTTIMEOUT, stall);
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, stall);
    }

    // The bundle of authorities is enough; searching their folder as well triples the cost of a connection.
    set(CURLOPT_CAPATH, nullptr);
    // A handle serves one request after another: each new connection must show its certificate afresh.
    set(CURLOPT_SSL_SESSIONID_CACHE, 0L);
    if (m_request.certificateHandler) {
        set(CURLOPT_CAINFO, nullptr);
        set(CURLOPT_SSL_VERIFYPEER, 0L);
        set(CURLOPT_SSL_VERIFYHOST, 0L);
    }

    if (m_request.connectsOnly) {
        set(CURLOPT_CONNECT_ONLY, 1L);
        set(CURLOPT_FRESH_CONNECT, 1L);
        set(CURLOPT_HTTPPROXYTUNNEL, 1L);
    } else {
        // Until an answer begins. HTTP/2 would keep the connection of a request that timed out.
        set(CURLOPT_FORBID_REUSE, 1L);
    }

    for (const CURLoption context : {CURLOPT_PREREQDATA, CURLOPT_HEADERDATA, CURLOPT_WRITEDATA})
        set(context, this);
    set(
        CURLOPT_PREREQFUNCTION, +[](HttpTransfer* self, char*, char*, int, int) {
            return self->MayStartSending() ? CURL_PREREQFUNC_OK : CURL_PREREQFUNC_ABORT;
        });
    set(
        CURLOPT_HEADERFUNCTION, +[](char* bytes, size_t, size_t count, HttpTransfer* self) -> size_t {
            return self->ReceiveHeader({bytes, qsizetype(count)}) ? count : CURL_WRITEFUNC_ERROR;
        });
    set(
        CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t count, HttpTransfer* self) -> size_t {
            return self->ReceiveBody({bytes, qsizetype(count)}) ? count : CURL_WRITEFUNC_ERROR;
        });
    return m_handle.get();
}

void HttpTransfer::KeepConnection() {
    if (!m_request.connectsOnly)
        return;
    curl_socket_t socket = CURL_SOCKET_BAD;
    curl_easy_getinfo(m_handle.get(), CURLINFO_ACTIVESOCKET, &socket);
    if (const int own = fcntl(socket, F_DUPFD_CLOEXEC, 0); own >= 0)
        m_response.connection = std::make_shared<Connection>(own);
    else
        Fail(HttpOutcome::ConnectionError, "The connection could not be kept.");
}

CurlHandle HttpTransfer::Finish(CURLcode code) {
    const long status = Status();
    char* redirectUrl = nullptr;
    if (m_handle) {
        curl_easy_getinfo(m_handle.get(), CURLINFO_REDIRECT_URL, &redirectUrl);
        // The handle outlives this.
        curl_easy_setopt(m_handle.get(), CURLOPT_ERRORBUFFER, nullptr);
    }
    m_response.status = int(status);
    m_response.redirectUrl = QString::fromUtf8(redirectUrl);

    if (cancelled)
        Fail(HttpOutcome::Cancelled, "The request was cancelled.");
    else if (code != CURLE_OK)
        Fail(code == CURLE_OPERATION_TIMEDOUT ? HttpOutcome::TimedOut : HttpOutcome::ConnectionError, ReasonOf(code));
    else if (status >= 300)
        Fail(HttpOutcome::ProtocolError, QString("HTTP status %1").arg(status));
    else
        m_response.outcome = HttpOutcome::Success;
    std::exchange(finished, {})(std::move(m_response));
    return std::move(m_handle);
}

bool HttpTransfer::AddHeaders(const HttpHeaders& headers) {
    for (const auto& [name, value] : headers.asKeyValueRange()) {
        const QByteArray line = name + ": " + value;
        if (line.contains('\r') || line.contains('\n'))
            return Fail(HttpOutcome::ConnectionError, "A request header holds a line break.");
        m_headers.reset(curl_slist_append(m_headers.release(), line.constData()));
    }
    return true;
}

// Asked whenever a connection stands ready, new or reused, before a byte of the request goes out. It is asked a second
// time when a reused connection closed without an answer and the library means to try again: the server may have
// carried out the first attempt.
bool HttpTransfer::MayStartSending() {
    // Newer libraries take one that was used within the last second, closed or not. Nobody carries out what goes into a
    // closed one, so that is no attempt.
    if (!IsClosedByServer(m_handle.get()) && std::exchange(m_wasSent, true))
        return Fail(HttpOutcome::ConnectionError, "The connection closed before the answer.");
    if (m_request.certificateHandler &&
        !m_request.certificateHandler->ValidateCertificate(ServerCertificate(m_handle.get())))
        return Fail(HttpOutcome::ConnectionError, "The server's certificate was refused.");
    return true;
}

bool HttpTransfer::ReceiveHeader(QByteArrayView line) {
    m_headerBytes += line.size();
    if (m_headerBytes > MaxHeaderBytes)
        return Fail(HttpOutcome::TooLarge, "The answer's headers are too large.");
    if (line.startsWith("HTTP/")) {
        curl_easy_setopt(m_handle.get(), CURLOPT_FORBID_REUSE, 0L);
        m_response.headers.clear();
        m_announcedBytes = 0;
    } else if (const qsizetype colon = line.indexOf(':'); colon > 0) {
        const QByteArray name = line.first(colon).toByteArray().toLower();
        const QByteArray value = line.sliced(colon + 1).trimmed().toByteArray();
        m_response.headers.insert(name, value);
        if (name == "content-length")
            m_announcedBytes = value.toLongLong();
    }
    return true;
}

bool HttpTransfer::ReceiveBody(QByteArrayView bytes) {
    m_bodyBytes += bytes.size();
    const qint64 most = Status() < 300 ? m_request.maxBodyBytes : std::max(m_request.maxBodyBytes, MaxPageBytes);
    if (std::max(m_announcedBytes, m_bodyBytes) > most)
        return Fail(HttpOutcome::TooLarge, "The answer is too large.");
    if (!m_request.bodySink)
        m_response.body.append(bytes);
    else if (Status() < 300 && !m_request.bodySink(bytes))
        return Fail(HttpOutcome::ConnectionError, "The answer could not be stored.");
    if (progressed)
        progressed(m_bodyBytes, m_announcedBytes);
    return true;
}

long HttpTransfer::Status() const {
    long status = 0;
    if (m_handle)
        curl_easy_getinfo(m_handle.get(), CURLINFO_RESPONSE_CODE, &status);
    return status;
}

/// It differs only where the reason does, so it leaves out how long everything took.
QString HttpTransfer::ReasonOf(CURLcode code) const {
    // Whoever only connects knows the address. The library keeps the system's reason from one attempt to the next.
    long systemError = 0;
    if (m_request.connectsOnly && code == CURLE_COULDNT_CONNECT &&
        curl_easy_getinfo(m_handle.get(), CURLINFO_OS_ERRNO, &systemError) == CURLE_OK && systemError != 0)
        return qt_error_string(int(systemError));
    const QString details = QString::fromUtf8(m_details.data()).remove(Times);
    // A proxy's address is quoted as it was set, with its password.
    return details.isEmpty() || details.contains('@') ? curl_easy_strerror(code) : details;
}

// The first reason stands: what the library says after one of our refusals is only that it was refused.
bool HttpTransfer::Fail(HttpOutcome outcome, const QString& error) {
    if (m_response.error.isEmpty()) {
        m_response.outcome = outcome;
        m_response.error = error;
    }
    return false;
}

} // namespace Dravelin
