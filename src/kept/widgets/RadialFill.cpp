#include "kept/widgets/RadialFill.h"

#include "engine/scene/Component.h"
#include "engine/scene/Tint.h"

#include <QPainter>
#include <QPainterPath>

namespace Dravelin {

QML_TYPE(RadialFill)

RadialFill::RadialFill(QQuickItem* parent) : QQuickPaintedItem(parent) {
    setAntialiasing(true);
    connect(this, &RadialFill::changed, this, [this] { update(); });
}

void RadialFill::paint(QPainter* painter) {
    const QRectF box = boundingRect();
    // A picture's sector reaches into its corners.
    const qreal reach = m_image.isNull() ? 0 : std::max(box.width(), box.height());
    QPainterPath sector(box.center());
    sector.arcTo(box.adjusted(-reach, -reach, reach, reach), -90,
                 (m_clockwise ? -360 : 360) * std::clamp(m_fillAmount, 0.0, 1.0));
    sector.closeSubpath();

    if (m_image.isNull())
        return painter->fillPath(sector, m_colour);
    painter->setClipPath(sector);
    painter->drawImage(box, Tinted(m_image, m_colour));
}

} // namespace Dravelin
