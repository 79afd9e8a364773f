#include "ui/chat/UlmarChatWallpaper.h"

#include "engine/scene/Component.h"

#include <QPainter>
#include <QPainterPath>

namespace Dravelin {

QML_TYPE(UlmarChatWallpaper)

namespace {

constexpr QSizeF Cell{200, 210};
/// By how much every other row is moved.
constexpr qreal RowShift = 85;

/// The drawings that take turns; y grows upwards.
std::array<QPainterPath, 3> Drawings() {
    std::array<QPainterPath, 3> drawings;
    auto& [plane, bubble, sparkle] = drawings;
    plane.addPolygon({{25, 35}, {72, 60}, {52, 13}, {44, 34}, {25, 35}});
    plane.addPolygon({{44, 34}, {63, 52}});
    bubble.addPolygon({{20, 20}, {20, 55}, {72, 55}, {72, 24}, {43, 24}, {29, 12}, {29, 24}, {20, 20}});
    sparkle.addPolygon({{45, 10}, {45, 58}});
    sparkle.addPolygon({{21, 34}, {69, 34}});
    sparkle.addPolygon({{30, 19}, {60, 49}});
    sparkle.addPolygon({{30, 49}, {60, 19}});
    return drawings;
}

} // namespace

UlmarChatWallpaper::UlmarChatWallpaper(QQuickItem* parent) : QQuickPaintedItem(parent) {
    setAntialiasing(true);
    setMipmap(true);
    connect(this, &UlmarChatWallpaper::colorChanged, this, [this] { update(); });
}

void UlmarChatWallpaper::paint(QPainter* painter) {
    const auto drawings = Drawings();
    QPainterPath all;
    for (int row = 0; row * Cell.height() < height(); ++row) {
        const qreal shift = row % 2 ? RowShift : 0;
        for (int column = 0; column * Cell.width() < width(); ++column)
            all.addPath(drawings[(row + column) % 3].translated(shift + column * Cell.width(), row * Cell.height()));
    }
    painter->translate(0, height());
    painter->scale(1, -1);
    painter->setPen({m_colour, 1.8, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin});
    painter->drawPath(all);
}

} // namespace Dravelin
