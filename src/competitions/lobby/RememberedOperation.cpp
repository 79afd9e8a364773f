#include "competitions/lobby/RememberedOperation.h"

#include "services/hub/ServiceHub.h"

#include <QCryptographicHash>

namespace Dravelin::Competitions {

QString Hash(const QString& text) {
    return QString::fromLatin1(QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha256).toHex().toUpper());
}

QString OperationKey(const QString& area, int server, int user) {
    const QString realm = ServiceHub::Instance ? ServiceHub::Instance->CustomizationRealm() : QString();
    return area + Hash(QString("%1/%2/%3").arg(realm, QString::number(server), QString::number(user)));
}

} // namespace Dravelin::Competitions
