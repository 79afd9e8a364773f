#include "localserver/https/HttpServer.h"

#include "localserver/https/Certificate.h"

#include <QSslConfiguration>
#include <QSslSocket>

namespace Dravelin::Local {

namespace {

constexpr qsizetype MaxHeadBytes = 64 * 1024;
constexpr qsizetype MaxBodyBytes = 4 * 1024 * 1024;
/// In a test the server shares its thread, and may itself be the one who is late.
constexpr int HandshakeMilliseconds = 120'000;

/// Takes the first request out of `received` once all of it is there. Throws for one that cannot be served.
std::optional<Request> TakeRequest(QByteArray& received) {
    const qsizetype headEnd = received.indexOf("\r\n\r\n");
    if ((headEnd < 0 ? received.size() : headEnd) > MaxHeadBytes)
        throw std::invalid_argument("The request's head is too long.");
    if (headEnd < 0)
        return std::nullopt;

    std::optional<Request> request = Request::ParseHead(received.left(headEnd));
    const qsizetype length = request ? request->Header("Content-Length").toLongLong() : -1;
    if (length < 0 || length > MaxBodyBytes)
        throw std::invalid_argument("The request is malformed or too long.");
    const qsizetype bodyStart = headEnd + 4;
    if (received.size() < bodyStart + length)
        return std::nullopt;
    request->body = received.mid(bodyStart, length);
    received.remove(0, bodyStart + length);
    return request;
}

/// The values of the pattern's placeholders, when the path matches it.
std::optional<QHash<QString, QString>> Match(const QStringList& pattern, const QStringList& path) {
    QHash<QString, QString> values;
    for (qsizetype i = 0; i < pattern.size(); ++i) {
        if (i == path.size())
            return std::nullopt;
        const QString& segment = pattern[i];
        if (segment.endsWith("...}")) {
            values[segment.mid(1).chopped(4).toLower()] = path.mid(i).join('/');
            return values;
        }
        if (segment.startsWith('{'))
            values[segment.mid(1).chopped(1).toLower()] = path[i];
        else if (segment.compare(path[i], Qt::CaseInsensitive) != 0)
            return std::nullopt;
    }
    return pattern.size() == path.size() ? std::optional(values) : std::nullopt;
}

void Send(QTcpSocket* socket, const Response& response) {
    socket->write(response.Head() + response.body);
}

void SendHalf(QTcpSocket* socket, const Response& response) {
    socket->write(response.Head() + response.body.left(response.body.size() / 2));
    socket->disconnectFromHost();
}

void SendForEver(QTcpSocket* socket) {
    auto* secure = static_cast<QSslSocket*>(socket);
    QObject::connect(secure, &QSslSocket::encryptedBytesWritten, secure, [secure] {
        constexpr qsizetype ChunkBytes = 256 * 1024;
        if (secure->bytesToWrite() + secure->encryptedBytesToWrite() < ChunkBytes)
            secure->write(QByteArray(ChunkBytes, '7'));
    });
    socket->write("HTTP/1.1 200 \r\nConnection: close\r\n\r\n");
}

} // namespace

HttpServer::HttpServer(const Certificate& certificate, quint16 port) {
    QSslConfiguration tls;
    tls.setLocalCertificate(certificate.certificate);
    tls.setPrivateKey(certificate.key);
    tls.setPeerVerifyMode(QSslSocket::VerifyNone);
    m_listener.setSslConfiguration(tls);
    m_listener.setHandshakeTimeout(HandshakeMilliseconds);
    if (!m_listener.listen(QHostAddress::LocalHost, port))
        throw std::runtime_error(
            QString("Cannot listen on port %1: %2").arg(port).arg(m_listener.errorString()).toStdString());
    QObject::connect(&m_listener, &QTcpServer::pendingConnectionAvailable, &m_listener, [this] {
        while (QTcpSocket* socket = m_listener.nextPendingConnection())
            Accept(socket);
    });
}

HttpServer::~HttpServer() {
    // A socket that is still shaking hands would call into the listener while that is being destroyed.
    for (QTcpSocket* socket : m_listener.findChildren<QTcpSocket*>())
        socket->disconnect(&m_listener);
}

quint16 HttpServer::Port() const {
    return m_listener.serverPort();
}

QString HttpServer::BaseUrl() const {
    return QString("https://127.0.0.1:%1/").arg(Port());
}

void HttpServer::Route(const QByteArray& method, const QString& pattern, Handler handler) {
    m_routes.push_back({method, pattern.split('/'), std::move(handler)});
}

void HttpServer::SetFault(const QString& pathPrefix, Fault fault, int times) {
    m_faults.insert(m_faults.begin(), {pathPrefix, std::move(fault), times});
}

void HttpServer::ClearFaults() {
    m_faults.clear();
}

int HttpServer::LateAnswerCount() const {
    return int(m_lateAnswers.size());
}

void HttpServer::ReleaseLateAnswers() {
    for (const auto& [socket, response] : std::exchange(m_lateAnswers, {})) {
        if (socket)
            Send(socket, response);
    }
}

void HttpServer::KeepRequests() {
    m_requests.emplace();
}

QList<Request> HttpServer::Requests(const QString& pathPrefix) const {
    QList<Request> requests = m_requests.value();
    requests.removeIf([&](const Request& request) { return !request.path.startsWith(pathPrefix); });
    return requests;
}

void HttpServer::Accept(QTcpSocket* socket) {
    socket->setSocketOption(QAbstractSocket::LowDelayOption, 1);
    const auto read = [this, socket, received = std::make_shared<QByteArray>()] {
        *received += socket->readAll();
        try {
            while (const std::optional<Request> request = TakeRequest(*received))
                Serve(socket, *request);
        } catch (const std::invalid_argument& error) {
            received->clear();
            Send(socket, Response::Text(error.what(), 400));
            socket->disconnectFromHost();
        }
    };
    QObject::connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
    QObject::connect(socket, &QTcpSocket::readyRead, &m_listener, read);
    read();
}

void HttpServer::Serve(QTcpSocket* socket, const Request& request) {
    if (m_requests)
        m_requests->append(request);
    const std::optional<Fault> fault = TakeFault(request.path);
    if (!fault)
        return Send(socket, Handle(request));

    switch (fault->kind) {
    case Fault::Kind::Late: m_lateAnswers.emplace_back(socket, Handle(request)); break;
    case Fault::Kind::Lost: Handle(request); [[fallthrough]];
    case Fault::Kind::Dropped: socket->disconnectFromHost(); break;
    case Fault::Kind::CutOff: SendHalf(socket, Handle(request)); break;
    case Fault::Kind::Endless: SendForEver(socket); break;
    case Fault::Kind::Answer: Send(socket, fault->answer); break;
    }
}

Response HttpServer::Handle(Request request) const {
    const QStringList path = request.path.split('/');
    for (auto route = m_routes.rbegin(); route != m_routes.rend(); ++route) {
        const auto values = route->method == request.method ? Match(route->segments, path) : std::nullopt;
        if (!values)
            continue;
        request.values.insert(*values);
        try {
            return route->handler(request);
        } catch (const std::exception& error) {
            return Response::Text(error.what(), 500);
        }
    }
    return Response::Status(404);
}

std::optional<Fault> HttpServer::TakeFault(const QString& path) {
    for (FaultEntry& entry : m_faults) {
        if (entry.timesLeft == 0 || !path.startsWith(entry.pathPrefix))
            continue;
        if (entry.timesLeft != Always)
            --entry.timesLeft;
        return entry.fault;
    }
    return std::nullopt;
}

} // namespace Dravelin::Local
