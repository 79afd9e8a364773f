#include "protocol/rooms/LobbyWire.h"

namespace Dravelin {
namespace {
constexpr const char* TooLarge = "Public lobby packet too large.";
constexpr const char* Invalid = "Invalid public lobby packet.";
} // namespace

QString LobbyWire::Seal(const Json& json) {
    const QByteArray utf8 = WriteJson(json);
    if (utf8.size() > MaxBytes)
        throw JsonError(TooLarge);
    return QString::fromLatin1(utf8.toBase64());
}

Json LobbyWire::Open(QStringView encoded) {
    // The longest encoded text decodes to exactly MaxBytes.
    if (encoded.isEmpty() || encoded.size() > MaxEncodedLength)
        throw JsonError(Invalid);
    const auto decoded = QByteArray::fromBase64Encoding(encoded.toLatin1(), QByteArray::AbortOnBase64DecodingErrors);
    if (!decoded)
        throw JsonError(Invalid);
    return ParseJson(*decoded, {.maxBytes = MaxBytes});
}

} // namespace Dravelin
