#include "ui/floating/DragSurface.h"

#include <QGuiApplication>
#include <QStyleHints>

namespace Dravelin {

DragSurface::DragSurface(QQuickItem* parent) : QQuickItem(parent) {
    setAcceptedMouseButtons(Qt::LeftButton);
    setKeepMouseGrab(true);
    setZ(-1);
    const auto cover = [this, parent] { setSize(parent->size()); };
    connect(parent, &QQuickItem::widthChanged, this, cover);
    connect(parent, &QQuickItem::heightChanged, this, cover);
    cover();
}

void DragSurface::mousePressEvent(QMouseEvent* event) {
    m_state = State::Pressed;
    m_pressedAt = event->scenePosition();
}

void DragSurface::mouseMoveEvent(QMouseEvent* event) {
    const qreal distance = QLineF(m_pressedAt, event->scenePosition()).length();
    if (m_state == State::Pressed && distance >= QGuiApplication::styleHints()->startDragDistance()) {
        m_state = State::Dragging;
        emit dragBegan(m_pressedAt);
    }
    if (IsDragging())
        emit dragged(event->scenePosition());
}

void DragSurface::mouseReleaseEvent(QMouseEvent*) {
    const bool tap = m_state == State::Pressed;
    mouseUngrabEvent();
    if (tap)
        emit tapped();
}

void DragSurface::mouseUngrabEvent() {
    if (std::exchange(m_state, State::Idle) == State::Dragging)
        emit dragEnded();
}

} // namespace Dravelin
