#pragma once

#include "localserver/https/Fault.h"

#include <QPointer>
#include <QSslServer>

#include <functional>
#include <vector>

namespace Dravelin::Local {

struct Certificate;

using Handler = std::function<Response(const Request&)>;

/// A small HTTP/1.1 server over TLS on loopback. It lives on the thread that made it, and handlers run there.
/// Owned by `LocalServers`.
class HttpServer {
public:
    static constexpr int Always = -1;

    /// Listens on `port`, or on a free one for 0. Throws when it cannot.
    explicit HttpServer(const Certificate& certificate, quint16 port = 0);
    ~HttpServer();

    quint16 Port() const;
    /// Ends in a slash.
    QString BaseUrl() const;

    /// In `pattern`, `{name}` stands for one segment of the path and a last `{name...}` for all the rest; the handler
    /// reads them with `Request::Value`. Of the routes that match, the one added last is taken. An error that leaves
    /// the handler is answered with status 500.
    void Route(const QByteArray& method, const QString& pattern, Handler handler);

    /// Spoils the next `times` requests whose path begins with `pathPrefix`.
    void SetFault(const QString& pathPrefix, Fault fault, int times = Always);
    void ClearFaults();
    int LateAnswerCount() const;
    void ReleaseLateAnswers();

    /// From now on the requests are remembered, for `Requests`; earlier ones are forgotten.
    void KeepRequests();
    QList<Request> Requests(const QString& pathPrefix = {}) const;

private:
    struct RouteEntry {
        QByteArray method;
        QStringList segments;
        Handler handler;
    };
    struct FaultEntry {
        QString pathPrefix;
        Fault fault;
        int timesLeft;
    };

    void Accept(QTcpSocket* socket);
    void Serve(QTcpSocket* socket, const Request& request);
    Response Handle(Request request) const;
    std::optional<Fault> TakeFault(const QString& path);

    std::vector<RouteEntry> m_routes;
    std::vector<FaultEntry> m_faults;
    std::vector<std::pair<QPointer<QTcpSocket>, Response>> m_lateAnswers;
    std::optional<QList<Request>> m_requests;
    QSslServer m_listener;
};

} // namespace Dravelin::Local
