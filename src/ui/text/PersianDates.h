#pragma once

#include <QDateTime>

namespace Dravelin {

/// In local time, by Qt's date format.
QString InPersianCalendar(const QDateTime& time, const QString& format = "yyyy/MM/dd");

} // namespace Dravelin
