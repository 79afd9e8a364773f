#pragma once

#include <QStringList>

namespace Dravelin {

/// The fields of a login on any link: user name, token, device identifier and build version. Throws
/// std::invalid_argument when the client's own version is one that no server would admit.
QStringList LoginFields(const QString& username);

} // namespace Dravelin
