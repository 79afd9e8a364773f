#pragma once

#include "core/Json.h"

#include <QHash>
#include <QList>
#include <QString>

#include <optional>

namespace Dravelin::Local {

/// A request as a handler sees it.
struct Request {
    QByteArray method;
    /// The path and query as they were sent.
    QByteArray target;
    /// Decoded, without the leading slash.
    QString path;
    /// Names in lower case.
    QHash<QByteArray, QByteArray> headers;
    /// The query's values and the route's placeholders, decoded; names in lower case.
    QHash<QString, QString> values;
    QByteArray body;

    /// Reads the request line and the headers; nothing when they are not HTTP.
    static std::optional<Request> ParseHead(const QByteArray& head);

    /// Names are compared without regard to case; what is missing is empty.
    QString Header(const QByteArray& name) const;
    QString Value(const QString& name) const;
    std::optional<int> Number(const QString& name) const;
};

struct Response {
    int status = 200;
    QByteArray body;
    QByteArray contentType = "text/plain; charset=utf-8";
    QList<std::pair<QByteArray, QByteArray>> headers;

    static Response Text(const QString& text, int status = 200);
    static Response FromJson(const Json& value, int status = 200);
    static Response Bytes(const QByteArray& bytes, const QByteArray& contentType = "application/octet-stream");
    static Response Status(int status);

    Response WithHeader(const QByteArray& name, const QByteArray& value) const;
    /// The status line and the headers, up to and with the empty line.
    QByteArray Head() const;
};

} // namespace Dravelin::Local
