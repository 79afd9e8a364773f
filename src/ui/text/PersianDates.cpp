#include "ui/text/PersianDates.h"

#include <QCalendar>

namespace Dravelin {

QString InPersianCalendar(const QDateTime& time, const QString& format) {
    return time.toLocalTime().toString(format, QCalendar(QCalendar::System::Jalali));
}

} // namespace Dravelin
