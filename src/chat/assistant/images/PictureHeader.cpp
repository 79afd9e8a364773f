#include "chat/assistant/images/PictureHeader.h"

#include <QtEndian>

namespace Dravelin::Assistant::UlmarChatImageDownload {

namespace {

QSize PngSize(const QByteArray& bytes) {
    static const QByteArray firstChunk("\0\0\0\x0dIHDR", 8);
    if (bytes.sliced(8, 8) != firstChunk)
        return {};
    return {qFromBigEndian<qint32>(bytes.data() + 16), qFromBigEndian<qint32>(bytes.data() + 20)};
}

/// Walks from segment to segment until one tells the size.
QSize JpegSize(const QByteArray& bytes) {
    const auto at = [&](qsizetype place) { return place < bytes.size() ? int(uchar(bytes[place])) : -1; };
    const auto shortAt = [&](qsizetype place) { return at(place) << 8 | at(place + 1); };
    qsizetype place = 2;
    while (at(place) == 0xff) {
        while (at(place) == 0xff)
            ++place;
        const int marker = at(place++);
        if (marker == 0x01 || (marker >= 0xd0 && marker <= 0xd7))
            continue;
        const bool isPicture = marker <= 0x00 || (marker >= 0xd8 && marker <= 0xda);
        const int length = shortAt(place);
        if (isPicture || length < 2 || place + length > bytes.size())
            return {};
        // Baseline and progressive; the decoder knows no other kind.
        if (marker == 0xc0 || marker == 0xc2)
            return length >= 8 && at(place + 2) == 8 ? QSize(shortAt(place + 5), shortAt(place + 3)) : QSize();
        const bool isTable = marker == 0xc4 || marker == 0xc8 || marker == 0xcc;
        if (marker >= 0xc0 && marker <= 0xcf && !isTable)
            return {};
        place += length;
    }
    return {};
}

} // namespace

std::optional<QSize> TryReadDimensions(const QByteArray& bytes) {
    if (bytes.size() < 24 || bytes.size() > MaxEncodedBytes)
        return std::nullopt;
    QSize size;
    if (bytes.startsWith("\x89PNG\r\n\x1a\n"))
        size = PngSize(bytes);
    else if (bytes.startsWith("\xff\xd8"))
        size = JpegSize(bytes);
    const bool isAllowed = size.width() >= 1 && size.width() <= MaxDimension && size.height() >= 1 &&
                           size.height() <= MaxDimension && size.width() * size.height() <= MaxPixels;
    return isAllowed ? std::optional(size) : std::nullopt;
}

} // namespace Dravelin::Assistant::UlmarChatImageDownload
