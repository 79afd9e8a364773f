#include "chat/privatechat/PrivateChatOptions.h"

#include <QCryptographicHash>
#include <QUrl>

namespace Dravelin::PrivateChat {

void PrivateChatOptions::Validate() const {
    const QUrl url(ServerUrl, QUrl::StrictMode);
    if (url.scheme() != "wss" || url.host().isEmpty() || !url.userInfo().isEmpty() || url.hasQuery() ||
        url.hasFragment())
        throw std::runtime_error("Private chat requires an explicit WSS endpoint.");
}

QString PrivateChatOptions::DatabasePath(const QString& folder, qint64 userId) const {
    if (userId < 1)
        throw std::out_of_range("userId");
    const QByteArray service = (ServerUrl + "\n" + CacheEpoch).toUtf8();
    const QByteArray hash = QCryptographicHash::hash(service, QCryptographicHash::Sha256).toHex().toUpper();
    return QString("%1/PrivateChat/%2/user-%3.sqlite").arg(folder, QString::fromLatin1(hash)).arg(userId);
}

} // namespace Dravelin::PrivateChat
