#include "clans/client/ClanNames.h"

#include <QHash>
#include <QLocale>

namespace Dravelin::Clans {

QString MemberName(const QString& name, qint64 userId) {
    return name.isEmpty() ? QString("کاربر #%1").arg(userId) : name;
}

QString SourceName(const QString& code) {
    static const QHash<QString, QString> names{
        {"DailyActivity", "فعالیت روزانه"},
        {"ActiveDays", "قدمت فعالیت"},
        {"Achievement", "دستاورد"},
        {"LegacyReferral", "سابقه پیشین"},
    };
    return names.value(code, code);
}

QString GroupedNumber(qint64 value) {
    static const QLocale grouped(QLocale::English);
    return grouped.toString(value);
}

} // namespace Dravelin::Clans
