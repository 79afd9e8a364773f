#include "game/board/TrayScroll.h"

#include "engine/scene/Component.h"

#include <QGuiApplication>
#include <QStyleHints>

namespace Dravelin {

QML_TYPE(TrayScroll)

TrayScroll::TrayScroll() {
    setFiltersChildMouseEvents(true);
    setAcceptedMouseButtons(Qt::LeftButton);
}

void TrayScroll::SetExcess(double excess) {
    if (m_excess == excess)
        return;
    m_excess = excess;
    MoveTo(m_offset);
}

bool TrayScroll::childMouseEventFilter(QQuickItem*, QEvent* event) {
    if (event->type() == QEvent::MouseButtonPress)
        mousePressEvent(static_cast<QMouseEvent*>(event));
    if (event->type() != QEvent::MouseMove || m_isDecided || m_excess == 0)
        return false;

    const QPointF way = static_cast<QMouseEvent*>(event)->scenePosition() - m_pressedAt;
    m_isDecided = way.manhattanLength() >= QGuiApplication::styleHints()->startDragDistance();
    // The lowest seats lie far to the side of a token, but never as flat as this.
    constexpr double flat = 3;
    if (!m_isDecided || std::abs(way.x()) < flat * std::abs(way.y()))
        return false;
    grabMouse();
    return true;
}

void TrayScroll::mousePressEvent(QMouseEvent* event) {
    m_pressedAt = event->scenePosition();
    m_offsetWhenPressed = m_offset;
    m_isDecided = false;
}

void TrayScroll::mouseMoveEvent(QMouseEvent* event) {
    MoveTo(m_offsetWhenPressed + mapFromScene(event->scenePosition()).x() - mapFromScene(m_pressedAt).x());
}

void TrayScroll::wheelEvent(QWheelEvent* event) {
    MoveTo(m_offset - event->angleDelta().y() - event->angleDelta().x());
}

void TrayScroll::MoveTo(double offset) {
    m_offset = std::clamp(offset, 0.0, m_excess);
    emit moved();
}

} // namespace Dravelin
