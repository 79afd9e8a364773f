#include "localserver/https/Replies.h"

#include "localserver/https/BackendClock.h"

namespace Dravelin::Local {

void Get(HttpServer& server, const QString& method, Handler handler) {
    GetAnonymous(server, method, WithTimeToken(std::move(handler)));
}

void Post(HttpServer& server, const QString& method, Handler handler) {
    server.Route("POST", "services/" + method, WithTimeToken(std::move(handler)));
}

void GetAnonymous(HttpServer& server, const QString& method, Handler handler) {
    server.Route("GET", "services/" + method, std::move(handler));
}

Response Marker(bool ok) {
    return Response::Text(ok ? "true" : "false");
}

Response Code(int code) {
    return Response::Text(QString::number(code));
}

} // namespace Dravelin::Local
