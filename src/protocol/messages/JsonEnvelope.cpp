#include "protocol/messages/JsonEnvelope.h"

namespace Dravelin {

QString JsonEnvelope::Seal(const Json& json) const {
    const QByteArray utf8 = WriteJson(json);
    if (utf8.size() > maxBytes)
        throw JsonError(tooLarge);
    return QString::fromLatin1(utf8.toBase64());
}

Json JsonEnvelope::Open(QStringView encoded, JsonOptions options) const {
    if (encoded.isEmpty() || encoded.size() > (maxBytes + 2) / 3 * 4)
        throw JsonError(invalid);
    const auto decoded = QByteArray::fromBase64Encoding(encoded.toLatin1(), QByteArray::AbortOnBase64DecodingErrors);
    if (!decoded || decoded.decoded.size() > maxBytes)
        throw JsonError(invalid);
    return ParseJson(*decoded, options);
}

} // namespace Dravelin
