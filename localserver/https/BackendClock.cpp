#include "localserver/https/BackendClock.h"

#include "core/Time.h"

namespace Dravelin::Local {

namespace {

/// Not the device's zone, so that a client which skips the synchronisation is refused.
constexpr int ZoneSeconds = 3 * 3600 + 1800;
constexpr int ToleranceSeconds = 120;

QDateTime Now() {
    return Time::UtcNow().addSecs(ZoneSeconds);
}

bool IsTimely(const QString& timeToken) {
    QList<int> fields;
    for (const QByteArray& field : QByteArray::fromBase64(timeToken.toLatin1()).split('|'))
        fields += field.toInt();
    if (fields.size() != 6)
        return false;
    const QDateTime time({fields[0], fields[1], fields[2]}, {fields[3], fields[4], fields[5]}, Qt::UTC);
    return time.isValid() && std::abs(time.secsTo(Now())) <= ToleranceSeconds;
}

} // namespace

void ServeClock(HttpServer& server) {
    server.Route("GET", "services/GetTime",
                 [](const Request&) { return Response::Text(Now().toString("yyyy|M|d|H|m|s")); });
}

Handler WithTimeToken(Handler handler) {
    return [handler = std::move(handler)](const Request& request) {
        return IsTimely(request.Header("Token")) ? handler(request) : Response::Text("Invalid time token.", 401);
    };
}

} // namespace Dravelin::Local
