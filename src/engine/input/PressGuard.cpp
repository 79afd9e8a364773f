#include "engine/input/PressGuard.h"

#include "engine/input/BackHandler.h"

#include <QInputEvent>
#include <QQuickWindow>

namespace Dravelin {

PressGuard::PressGuard(QQuickWindow* window) : QObject(window) {
    window->installEventFilter(this);
}

bool PressGuard::eventFilter(QObject*, QEvent* event) {
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin: m_drops = Drops(static_cast<QInputEvent*>(event)->timestamp()); return m_drops;
    // These belong to the last press.
    case QEvent::MouseButtonDblClick:
    case QEvent::TouchUpdate:
    case QEvent::TouchEnd: return m_drops;
    default: return false;
    }
}

bool PressGuard::Drops(quint64 pressedAt) {
    const bool isQuick = pressedAt - std::exchange(m_pressedAt, pressedAt) < TimeToSee;
    QObject* front = BackHandler::Front();
    if (isQuick && front != m_frontAtPress)
        return true;
    m_frontAtPress = front;
    return false;
}

} // namespace Dravelin
