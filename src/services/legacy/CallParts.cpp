#include "services/legacy/CallParts.h"

#include "api/LoginRequestPaths.h"

namespace Dravelin {

QString MethodAddress(const char* method, std::initializer_list<QueryValue> query) {
    QStringList pairs;
    for (const QueryValue& value : query)
        pairs.append(QString(value.name) + '=' + LoginRequestPaths::Encode(value.text));
    return QString(method) + '?' + pairs.join('&');
}

namespace Reply {

bool IsTrue(const QString& reply) {
    return reply.compare("true", Qt::CaseInsensitive) == 0;
}

QString WithoutQuotes(QString reply) {
    return reply.remove('"');
}

std::optional<int> Integer(const QString& reply) {
    bool isNumber = false;
    const int number = reply.toInt(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

std::optional<QString> FromQuotedBase64(const QString& reply) {
    const std::optional<QString> base64 = reply.startsWith('"') ? ParseRecord<QString>(reply) : std::nullopt;
    if (!base64)
        return std::nullopt;
    const auto bytes = QByteArray::fromBase64Encoding(base64->toUtf8(), QByteArray::AbortOnBase64DecodingErrors);
    return bytes ? std::optional(QString::fromUtf8(*bytes)) : std::nullopt;
}

ReplyReader Text(Callback<QString> use) {
    return [use](const QString& reply) {
        use(reply);
        return true;
    };
}

ReplyReader Marker(Callback<bool> use) {
    return Text([use](const QString& reply) { use(IsTrue(reply)); });
}

} // namespace Reply

} // namespace Dravelin
