#include "clans/client/ClanNames.h"

#include <QHash>
#include <QLocale>

namespace Dravelin::Clans {

QString NumberOf(qint64 id) {
    return QString("\u200E#%1").arg(id);
}

QString MemberName(const QString& name, qint64 userId) {
    return name.isEmpty() ? "کاربر " + NumberOf(userId) : name;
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
