#pragma once

#include <QString>

#include <optional>

/// Which client versions the servers let in, and how they say no.
namespace Dravelin::ClientAccessPolicy {

/// "1.15" gives 115. Throws std::invalid_argument for anything but major.minor with at most two decimal digits.
int BuildVersion(const QString& applicationVersion);

/// The access rejection that an HTTP answer carries, if it is one.
std::optional<QString> HttpRejection(int status, const QString& json);
bool IsAccessRejection(const QString& code);
QString PersianMessage(const QString& code);

/// Reads the header "X-User-Sync-Version". Throws std::invalid_argument when it is there and not a plain number.
std::optional<qint64> ParseSyncVersionHeader(const std::optional<QString>& text);

} // namespace Dravelin::ClientAccessPolicy
