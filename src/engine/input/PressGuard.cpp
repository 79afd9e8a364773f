#include "engine/input/PressGuard.h"

#include "engine/input/BackHandler.h"
#include "engine/scene/Elements.h"

#include <QLineF>
#include <QPointerEvent>
#include <QQuickWindow>

namespace Dravelin {
namespace {

bool IsWayBack(const BackHandler* front, QPointF place) {
    const QQuickItem* button = front ? findElement(front->element(), "back") : nullptr;
    return isShown(button) && button->contains(button->mapFromScene(place));
}

} // namespace

PressGuard::PressGuard(QQuickWindow* window) : QObject(window), m_window(window) {
    window->installEventFilter(this);
}

bool PressGuard::eventFilter(QObject*, QEvent* event) {
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin: m_drops = Drops(*static_cast<QPointerEvent*>(event)); return m_drops;
    // These belong to the last press.
    case QEvent::MouseButtonDblClick:
    case QEvent::TouchUpdate:
    case QEvent::TouchEnd: return m_drops;
    default: return false;
    }
}

bool PressGuard::Drops(const QPointerEvent& press) {
    const quint64 pause = press.timestamp() - std::exchange(m_pressedAt, press.timestamp());
    const QPointF place = press.points().first().position();
    const double fingerWidth = m_window->height() / 25.0;
    const bool isSamePlace = QLineF(std::exchange(m_place, place), place).length() < fingerWidth;
    BackHandler* front = BackHandler::Front();
    if (front != m_frontAtPress && isSamePlace && pause < TimeToSee &&
        (pause < DoubleClickTime || !IsWayBack(front, place)))
        return true;
    m_frontAtPress = front;
    return false;
}

} // namespace Dravelin
