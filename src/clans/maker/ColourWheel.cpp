#include "clans/maker/ColourWheel.h"

#include <QPainter>

namespace Dravelin::Clans {

QML_TYPE(ColourDisc)
QML_COMPONENT(ColorWheelManager)

namespace {
constexpr float PreviewOpacity = 0.5f;
}

ColourDisc::ColourDisc(QQuickItem* parent) : QQuickPaintedItem(parent) {
    setAntialiasing(true);
}

void ColourDisc::paint(QPainter* painter) {
    const QRectF box = boundingRect();
    QConicalGradient hues(box.center(), 0);
    constexpr int stops = 12;
    for (int stop = 0; stop <= stops; ++stop) {
        const qreal place = qreal(stop) / stops;
        hues.setColorAt(place, QColor::fromHsvF(float(stop % stops) / stops, 1, 1));
    }
    QRadialGradient paleness(box.center(), box.width() / 2);
    paleness.setColorAt(0, Qt::white);
    paleness.setColorAt(1, QColor(255, 255, 255, 0));
    painter->setPen(Qt::NoPen);
    for (const QBrush& layer : {QBrush(hues), QBrush(paleness)}) {
        painter->setBrush(layer);
        painter->drawEllipse(box);
    }
}

void ColorWheelManager::OnStarted() {
    addHandler(colorWheel, "updated", this, [this] {
        auto colour = valueOf(colorWheel, "color").value<QColor>();
        colour.setAlphaF(PreviewOpacity);
        setColour(imgColor, colour);
        setColour(imgBorder, colour);
    });
}

} // namespace Dravelin::Clans
