#pragma once

#include "core/Record.h"
#include "localserver/https/HttpServer.h"

// The routes and reply forms of the older web service.

namespace Dravelin::Local {

/// A method that wants a time token.
void Get(HttpServer& server, const QString& method, Handler handler);
void Post(HttpServer& server, const QString& method, Handler handler);
/// One that wants none.
void GetAnonymous(HttpServer& server, const QString& method, Handler handler);

Response Marker(bool ok);
Response Code(int code);

template <class T>
Response RecordReply(const T& record) {
    return Response::FromJson(ToJson(record));
}

template <class T>
Response QuotedBase64(const T& record) {
    return Response::FromJson(WriteJson(ToJson(record)).toBase64().toStdString());
}

template <class T>
std::optional<T> BodyOf(const Request& request) {
    return ParseRecord<T>(QString::fromUtf8(request.body));
}

/// Of rows that stand newest first, the page after the one with `lastId`; none, or -1, asks for the first.
template <class Row>
QList<Row> PageAfter(const QList<Row>& rows, int Row::* id, std::optional<int> lastId, int pageSize = 20) {
    const int before = lastId.value_or(-1) < 0 ? std::numeric_limits<int>::max() : *lastId;
    const auto first = std::ranges::find_if(rows, [&](const Row& row) { return row.*id < before; });
    return rows.mid(first - rows.begin(), pageSize);
}

} // namespace Dravelin::Local
