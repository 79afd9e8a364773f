#include "api/LoginRequestPaths.h"

namespace Dravelin::LoginRequestPaths {

QString ByUsername(const QString& username, const QString& password, const QString& deviceId,
                   std::optional<int> clientVersion) {
    return "LoginByUsername2?username=" + Encode(username) + "&password=" + Encode(password) +
           "&deviceID=" + Encode(deviceId) + Version(clientVersion);
}

QString ByToken(const QString& username, const QString& token, const QString& deviceId,
                std::optional<int> clientVersion) {
    return "LoginByToken2?username=" + Encode(username) + "&TokenUser=" + Encode(token) +
           "&deviceID=" + Encode(deviceId) + Version(clientVersion);
}

QString Encode(const QString& value) {
    return QString::fromLatin1(QUrl::toPercentEncoding(value));
}

QString Version(std::optional<int> value) {
    return value ? "&clientVersion=" + QString::number(*value) : QString();
}

} // namespace Dravelin::LoginRequestPaths
