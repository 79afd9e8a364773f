#include "engine/input/DoubleClickGuard.h"

#include "engine/input/BackHandler.h"

#include <QQuickWindow>

namespace Dravelin {

DoubleClickGuard::DoubleClickGuard(QQuickWindow* window) : QObject(window), m_window(window) {
    window->installEventFilter(this);
}

bool DoubleClickGuard::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::MouseButtonPress) {
        QObject* front = BackHandler::Front();
        m_frontChanged = std::exchange(m_frontAtPress, front) != front;
    }
    if (event->type() != QEvent::MouseButtonDblClick || !m_frontChanged)
        return false;
    // Qt tells of a double click only after it has delivered the second press, so that press is taken back.
    if (QQuickItem* pressed = m_window->mouseGrabberItem())
        pressed->ungrabMouse();
    return true;
}

} // namespace Dravelin
