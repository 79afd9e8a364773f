#pragma once

#include <QString>

#include <optional>

/// The method addresses of the two sign-in calls. They carry secrets: never log one.
namespace Dravelin::LoginRequestPaths {

QString ByUsername(const QString& username, const QString& password, const QString& deviceId,
                   std::optional<int> clientVersion = {});
QString ByToken(const QString& username, const QString& token, const QString& deviceId,
                std::optional<int> clientVersion = {});

/// Percent-encodes a value for a query.
QString Encode(const QString& value);
QString Version(std::optional<int> value);

} // namespace Dravelin::LoginRequestPaths
