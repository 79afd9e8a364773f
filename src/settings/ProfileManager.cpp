#include "settings/ProfileManager.h"

#include "core/Time.h"

#include <QRandomGenerator>

namespace Dravelin::ProfileManager {

QString GenerateUserIdentity() {
    const QDateTime now = Time::UtcNow().toLocalTime();
    const auto letter = [] { return QChar(QRandomGenerator::global()->bounded('a', 'z')); };
    return "guest" + now.toString("yyyyMdHms") + letter() + letter();
}

} // namespace Dravelin::ProfileManager
