#pragma once

#include <QString>

namespace Dravelin::Clans {

/// An id as players read it, with the mark that keeps "#" before the number in a Persian text.
QString NumberOf(qint64 id);
/// What to call a player whose name may be missing.
QString MemberName(const QString& name, qint64 userId);
/// Where a quota comes from, by the service's code.
QString SourceName(const QString& code);
/// With a comma between thousands.
QString GroupedNumber(qint64 value);

} // namespace Dravelin::Clans
