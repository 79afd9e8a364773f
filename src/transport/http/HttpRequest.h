#pragma once

#include <QMap>
#include <QString>

#include <chrono>
#include <functional>
#include <memory>
#include <utility>

#include <unistd.h>

namespace Dravelin {

class PinnedCertificateHandler;

/// A connected socket. It is closed with this unless somebody has taken it.
class Connection {
public:
    explicit Connection(int socket) : m_socket(socket) {}
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;
    ~Connection() {
        if (m_socket >= 0)
            close(m_socket);
    }

    int Take() { return std::exchange(m_socket, -1); }

private:
    int m_socket;
};

using HttpHeaders = QMap<QByteArray, QByteArray>;

struct HttpRequest {
    /// "GET" or "POST".
    QByteArray verb = "GET";
    /// An http or https address, already percent-encoded.
    QString url;
    HttpHeaders headers;
    /// Headers that never follow a redirect to another host.
    HttpHeaders credentials;
    QByteArray body;

    /// For the whole exchange, with its redirects and its wait for a free connection, but not for finding its proxy.
    /// Zero sets no limit.
    std::chrono::milliseconds timeout = std::chrono::seconds(30);
    /// How long connecting may take, and how long an answer may stand still. Zero sets no limit.
    std::chrono::seconds stallTimeout{0};
    qint64 maxBodyBytes = 16 * 1024 * 1024;
    int redirectLimit = 8;
    /// Ends once it is connected, and sends nothing.
    bool connectsOnly = false;
    /// Empty for none. It is filled in as the request is sent.
    QString proxy;
    /// When set it takes the place of the system's chain of trust.
    std::shared_ptr<const PinnedCertificateHandler> certificateHandler;
    /// When set it takes the body of a successful answer piece by piece, on the transport's thread, and no body is
    /// kept in memory. False fails the request.
    std::function<bool(QByteArrayView)> bodySink;
};

enum class HttpOutcome {
    Success,
    /// The server answered with status 400 or more, or with a redirect that was not followed.
    ProtocolError,
    /// No connection, a refused certificate, or an answer that was cut off.
    ConnectionError,
    TimedOut,
    TooLarge,
    Cancelled,
};

struct HttpResponse {
    HttpOutcome outcome = HttpOutcome::ConnectionError;
    /// 0 when no answer came.
    int status = 0;
    /// Names in lower case.
    HttpHeaders headers;
    QByteArray body;
    /// Why it failed. Of the address it holds the host at most, so it may be logged.
    QString error;
    /// Where a redirect points, as an absolute address.
    QString redirectUrl;
    /// Of a request that only connects.
    std::shared_ptr<Connection> connection;

    bool IsSuccess() const { return outcome == HttpOutcome::Success; }
};

} // namespace Dravelin
