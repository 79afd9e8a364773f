#include "engine/scene/Tint.h"

#include <span>

namespace Dravelin {

QColor Tinted(const QColor& colour, const QColor& tint) {
    return QColor::fromRgbF(colour.redF() * tint.redF(), colour.greenF() * tint.greenF(), colour.blueF() * tint.blueF(),
                            colour.alphaF() * tint.alphaF());
}

QImage Tinted(const QImage& picture, const QColor& tint) {
    if (tint == Qt::white)
        return picture;
    QImage tinted = picture.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    const QRgb factor = qPremultiply(tint.rgba());
    for (QRgb& pixel : std::span(reinterpret_cast<QRgb*>(tinted.bits()), tinted.sizeInBytes() / sizeof(QRgb)))
        pixel = qRgba(qRed(pixel) * qRed(factor) / 255, qGreen(pixel) * qGreen(factor) / 255,
                      qBlue(pixel) * qBlue(factor) / 255, qAlpha(pixel) * qAlpha(factor) / 255);
    return tinted;
}

} // namespace Dravelin
