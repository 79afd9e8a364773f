#include "ui/chat/UlmarChatIcon.h"

#include "engine/scene/Component.h"

#include <QPainter>

#include <numbers>

namespace Dravelin {

QML_TYPE(UlmarChatIcon)

namespace {

/// Draws in a unit square whose y grows upwards. Angles are in degrees, counter-clockwise from the right.
class Sketch {
public:
    Sketch(QPainter* painter, QSizeF size, const QColor& colour) : m_painter(painter), m_colour(colour) {
        painter->translate(0, size.height());
        painter->scale(size.width(), -size.height());
    }

    void Fill(const QPolygonF& corners) {
        m_painter->setPen(Qt::NoPen);
        m_painter->setBrush(m_colour);
        m_painter->drawPolygon(corners);
    }

    void Line(const QPolygonF& corners, qreal width) {
        m_painter->setPen({m_colour, width, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin});
        m_painter->drawPolyline(corners);
    }

    static QPointF OnCircle(QPointF centre, qreal radius, qreal angle) {
        const qreal radians = angle * std::numbers::pi / 180;
        return centre + radius * QPointF(std::cos(radians), std::sin(radians));
    }

    static QPolygonF Arc(QPointF centre, qreal radius, qreal from, qreal to) {
        constexpr int Steps = 24;
        QPolygonF points;
        for (int step = 0; step <= Steps; ++step)
            points += OnCircle(centre, radius, from + (to - from) * step / Steps);
        return points;
    }

private:
    QPainter* m_painter;
    QColor m_colour;
};

} // namespace

UlmarChatIcon::UlmarChatIcon(QQuickItem* parent) : QQuickPaintedItem(parent) {
    setAntialiasing(true);
    setMipmap(true);
    connect(this, &UlmarChatIcon::changed, this, [this] { update(); });
}

void UlmarChatIcon::paint(QPainter* painter) {
    const QPointF middle(0.5, 0.5);
    Sketch sketch(painter, size(), m_colour);
    switch (m_kind) {
    case Send:
        sketch.Fill({{0.10, 0.51}, {0.90, 0.86}, {0.39, 0.47}});
        sketch.Fill({{0.45, 0.40}, {0.90, 0.86}, {0.58, 0.10}});
        break;
    case Moon: sketch.Fill(Sketch::Arc(middle, 0.36, 45, 315) + Sketch::Arc({0.64, 0.5}, 0.23, 315, 45)); break;
    case Sun:
        sketch.Line(Sketch::Arc(middle, 0.21, 0, 360), 0.045);
        for (int angle = 0; angle < 360; angle += 45)
            sketch.Line({Sketch::OnCircle(middle, 0.31, angle), Sketch::OnCircle(middle, 0.43, angle)}, 0.045);
        break;
    case DoubleCheck: sketch.Line({{0.57, 0.25}, {0.98, 0.70}}, 0.06); [[fallthrough]];
    case Check: sketch.Line({{0.12, 0.48}, {0.35, 0.25}, {0.80, 0.75}}, 0.07); break;
    case Error:
        sketch.Line({{0.5, 0.38}, {0.5, 0.83}}, 0.09);
        sketch.Line({{0.5, 0.15}, {0.5, 0.25}}, 0.10);
        break;
    case Menu:
        for (const qreal y : {0.25, 0.5, 0.75})
            sketch.Line({{0.16, y}, {0.84, y}}, 0.09);
        break;
    case Close:
        sketch.Line({{0.23, 0.23}, {0.77, 0.77}}, 0.08);
        sketch.Line({{0.23, 0.77}, {0.77, 0.23}}, 0.08);
        break;
    case Power:
        sketch.Line(Sketch::Arc({0.5, 0.46}, 0.32, 130, 410), 0.065);
        sketch.Line({{0.5, 0.47}, {0.5, 0.88}}, 0.07);
        break;
    case Face:
        sketch.Line(Sketch::Arc(middle, 0.40, 0, 360), 0.07);
        sketch.Line(Sketch::Arc({0.5, 0.47}, 0.20, 200, 340), 0.07);
        for (const qreal x : {0.36, 0.64})
            sketch.Fill(Sketch::Arc({x, 0.60}, 0.055, 0, 360));
        break;
    }
}

} // namespace Dravelin
