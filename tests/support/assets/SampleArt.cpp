#include "tests/support/assets/SampleArt.h"

#include "core/Files.h"
#include "core/Json.h"

#include <QBuffer>
#include <QPainter>

namespace Dravelin {

QByteArray PngOf(const QImage& picture) {
    QBuffer buffer;
    picture.save(&buffer, "png");
    return buffer.data();
}

QByteArray FlatPng(QColor colour, int side) {
    QImage picture(side, side, QImage::Format_ARGB32);
    picture.fill(colour);
    return PngOf(picture);
}

QByteArray SampleEmoji(double seconds) {
    const Json keys = {{{"time", 0}}, {{"time", seconds}, {"x", 0.5}}};
    const Json layer = {{"image", FlatPng(Qt::yellow).toBase64().toStdString()}, {"keys", keys}};
    return WriteJson({{"format", 1}, {"duration", seconds}, {"layers", Json::array({layer})}});
}

QImage SamplePortrait(int seed, int side) {
    QImage picture(side, side, QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QLinearGradient ground(0, 0, side, side);
    ground.setColorAt(0, QColor::fromHsv(seed * 47 % 360, 150, 220));
    ground.setColorAt(1, QColor::fromHsv(seed * 11 % 360, 200, 60 + seed % 97));

    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(ground);
    painter.drawEllipse(picture.rect());
    painter.setBrush(QColor(250, 220, 190));
    painter.drawEllipse(QRectF(0.3 * side, 0.2 * side, 0.4 * side, 0.5 * side));
    return picture;
}

void SampleArt::Put(const QString& name, const QByteArray& content) const {
    if (!ReplaceFile(m_folder.filePath(name), content))
        throw std::runtime_error("The sample art cannot be written.");
}

} // namespace Dravelin
