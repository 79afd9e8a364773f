#pragma once

#include "core/Record.h"

#include <QUuid>

namespace Dravelin {

/// The JSON text of a value for one field of a message or command. Carets and backquotes inside its texts are written
/// as escapes, so they arrive unharmed and split nothing.
template <class T>
QString ToWireJson(const T& value) {
    return WriteRecord(value).replace(u'^', QStringLiteral("\\u005e")).replace(u'`', QStringLiteral("\\u0060"));
}

/// A GUID as it travels: hyphenated, without braces.
inline QString GuidText(const QUuid& guid) {
    return guid.toString(QUuid::WithoutBraces);
}

} // namespace Dravelin
