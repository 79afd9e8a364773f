#include "ui/chat/UlmarChatBackdrop.h"

#include "engine/scene/Component.h"

#include <QVector4D>

namespace Dravelin {

QML_TYPE(UlmarChatBackdrop)

namespace {

/// Small, since it is stretched smoothly over the window.
constexpr int Side = 64;

QVector4D Channels(QRgb colour) {
    return QVector4D(qRed(colour), qGreen(colour), qBlue(colour), qAlpha(colour));
}

/// The picture consists of two triangles that meet on the diagonal from the lower left to the upper right.
QImage Gradient(QRgb lowerLeft, QRgb upperLeft, QRgb upperRight, QRgb lowerRight) {
    QImage image(Side, Side, QImage::Format_RGB32);
    for (int row = 0; row < Side; ++row) {
        for (int column = 0; column < Side; ++column) {
            const float x = float(column) / (Side - 1);
            const float y = 1 - float(row) / (Side - 1);
            const QVector4D colour =
                (1 - std::max(x, y)) * Channels(lowerLeft) + std::min(x, y) * Channels(upperRight) +
                std::max(y - x, 0.f) * Channels(upperLeft) + std::max(x - y, 0.f) * Channels(lowerRight);
            image.setPixel(column, row, qRgb(qRound(colour.x()), qRound(colour.y()), qRound(colour.z())));
        }
    }
    return image;
}

} // namespace

UlmarChatBackdrop::UlmarChatBackdrop(QQuickItem* parent) : PictureItem(parent) {
    setProperty("fillMode", Stretch);
    connect(this, &UlmarChatBackdrop::isDarkChanged, this, &UlmarChatBackdrop::Draw);
    Draw();
}

void UlmarChatBackdrop::Draw() {
    SetImage(m_isDark ? Gradient(0x0F1D25, 0x0D191F, 0x161D30, 0x161F30)
                      : Gradient(0x8DC0AB, 0xD6E09F, 0x8DC19D, 0xC1D89D));
}

} // namespace Dravelin
