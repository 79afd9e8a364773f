#include "assets/content/Asset.h"

#include "assets/AssetDeliveryException.h"

#include <QBuffer>
#include <QImageReader>
#include <QtEndian>

namespace Dravelin {

namespace {

// Chosen here, so that no other decoder that happens to be installed ever sees delivered bytes.
QByteArray PictureFormatOf(const QByteArray& content) {
    if (content.startsWith("\x89PNG"))
        return "png";
    if (content.startsWith("\xff\xd8\xff"))
        return "jpeg";
    throw AssetDeliveryException("The file is neither a PNG nor a JPEG picture.");
}

/// A PNG without what its pixels do not need: the decoder inflates every text in it, to whatever length.
QByteArray OnlyPixels(const QByteArray& png) {
    constexpr qsizetype signature = 8, lengthAndKind = 8, checksum = 4;
    static const QList<QByteArray> needed{"IHDR", "PLTE", "tRNS", "IDAT", "IEND"};
    QByteArray kept = png.left(signature);
    for (qsizetype at = signature; at + lengthAndKind <= png.size();) {
        const qsizetype size = lengthAndKind + qFromBigEndian<quint32>(png.data() + at) + checksum;
        if (needed.contains(png.mid(at + 4, 4)))
            kept += png.mid(at, size);
        at += size;
    }
    return kept;
}

bool LooksLikeClip(const QByteArray& content) {
    return content.mid(4, 4) == "ftyp" || content.startsWith("\x1a\x45\xdf\xa3");
}

} // namespace

Asset DecodeAsset(AssetKind kind, const QByteArray& content, const QString& path) {
    if (kind == AssetKind::Sprite)
        return DecodeSprite(content);
    if (kind == AssetKind::EmojiAnimation)
        return EmojiAnimation::Parse(content);
    if (!LooksLikeClip(content))
        throw AssetDeliveryException("The file is neither an MP4 nor a WebM clip.");
    return VideoClip{path};
}

Sprite DecodeSprite(const QByteArray& content, int maxSide) {
    const QByteArray format = PictureFormatOf(content);
    // Each pass of a JPEG goes over the whole picture again.
    if (format == "jpeg" && content.count("\xff\xda") > 100)
        throw AssetDeliveryException("The picture has too many passes.");
    QBuffer buffer;
    buffer.setData(format == "png" ? OnlyPixels(content) : content);
    QImageReader reader(&buffer, format);
    reader.setAutoDetectImageFormat(false);

    const QSize size = reader.size();
    if (size.isEmpty() || size.width() > maxSide || size.height() > maxSide)
        throw AssetDeliveryException("The picture's dimensions are not acceptable.");
    QImage picture = reader.read();
    if (picture.isNull())
        throw AssetDeliveryException("The picture is damaged.");

    // The form in which it is drawn; converting it here spares the main thread.
    picture.convertTo(picture.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    return picture;
}

qint64 MemoryOf(const Asset& asset) {
    qint64 bytes = sizeof(Asset);
    if (const auto* sprite = std::get_if<Sprite>(&asset))
        bytes += sprite->sizeInBytes();
    if (const auto* animation = std::get_if<EmojiAnimation>(&asset))
        for (const EmojiLayer& layer : animation->layers)
            bytes += layer.image.sizeInBytes();
    return bytes;
}

} // namespace Dravelin
