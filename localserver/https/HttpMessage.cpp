#include "localserver/https/HttpMessage.h"

#include <QUrl>

namespace Dravelin::Local {

namespace {

QString DecodeQueryText(QByteArray text) {
    return QUrl::fromPercentEncoding(text.replace('+', ' '));
}

} // namespace

std::optional<Request> Request::ParseHead(const QByteArray& head) {
    const QByteArrayList lines = head.split('\n');
    const QByteArrayList words = lines.first().trimmed().split(' ');
    if (words.size() != 3 || !words[1].startsWith('/') || !words[2].startsWith("HTTP/1."))
        return std::nullopt;

    Request request{.method = words[0], .target = words[1]};
    const qsizetype mark = request.target.indexOf('?');
    request.path = QUrl::fromPercentEncoding(request.target.mid(1, mark < 0 ? -1 : mark - 1));
    if (mark >= 0) {
        for (const QByteArray& pair : request.target.mid(mark + 1).split('&')) {
            if (const qsizetype equals = pair.indexOf('='); equals > 0)
                request.values[DecodeQueryText(pair.left(equals)).toLower()] = DecodeQueryText(pair.mid(equals + 1));
        }
    }
    for (const QByteArray& line : lines.mid(1)) {
        const qsizetype colon = line.indexOf(':');
        if (colon <= 0)
            return std::nullopt;
        request.headers[line.left(colon).toLower()] = line.mid(colon + 1).trimmed();
    }
    return request;
}

QString Request::Header(const QByteArray& name) const {
    return QString::fromUtf8(headers.value(name.toLower()));
}

QString Request::Value(const QString& name) const {
    return values.value(name.toLower());
}

std::optional<int> Request::Number(const QString& name) const {
    bool isNumber = false;
    const int number = Value(name).toInt(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

Response Response::Text(const QString& text, int status) {
    return {.status = status, .body = text.toUtf8()};
}

Response Response::FromJson(const Json& value, int status) {
    return {.status = status, .body = WriteJson(value), .contentType = "application/json"};
}

Response Response::Bytes(const QByteArray& bytes, const QByteArray& contentType) {
    return {.body = bytes, .contentType = contentType};
}

Response Response::Status(int status) {
    return {.status = status};
}

Response Response::WithHeader(const QByteArray& name, const QByteArray& value) const {
    Response copy = *this;
    copy.headers.append({name, value});
    return copy;
}

QByteArray Response::Head() const {
    QByteArray head = "HTTP/1.1 " + QByteArray::number(status) + " \r\nContent-Type: " + contentType +
                      "\r\nContent-Length: " + QByteArray::number(body.size()) + "\r\n";
    for (const auto& [name, value] : headers)
        head += name + ": " + value + "\r\n";
    return head + "\r\n";
}

} // namespace Dravelin::Local
