#include "ui/lists/ScrollEndPaging.h"

#include "engine/scene/Stage.h"

#include <QQuickWindow>

namespace Dravelin {

QML_COMPONENT(ScrollEndPaging)

// The window's events are watched, since a view that is at its end, or shorter than its frame, reports no drag.
void ScrollEndPaging::OnShown() {
    if (!Scroll)
        Scroll = element();
    m_window = element()->window();
    m_window->installEventFilter(this);
}

void ScrollEndPaging::OnHidden() {
    armed = upward = false;
    if (m_window)
        m_window->removeEventFilter(this);
}

bool ScrollEndPaging::eventFilter(QObject*, QEvent* event) {
    if (!event->isPointerEvent() || static_cast<QPointerEvent*>(event)->pointCount() == 0)
        return false;
    const QPointF position = static_cast<QPointerEvent*>(event)->point(0).position();

    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin:
        armed = IsOverScroll(position);
        upward = false;
        m_pointerY = position.y();
        break;
    case QEvent::MouseMove:
    case QEvent::TouchUpdate:
        upward |= std::exchange(m_pointerY, position.y()) - position.y() > 1;
        TryRequest();
        break;
    case QEvent::Wheel:
        armed = IsOverScroll(position);
        upward = static_cast<QWheelEvent*>(event)->angleDelta().y() < 0;
        [[fallthrough]];
    case QEvent::MouseButtonRelease:
    case QEvent::TouchEnd:
        TryRequest();
        armed = upward = false;
        break;
    default: break;
    }
    return false;
}

/// False as well where a dialog or another page takes the pointer first.
bool ScrollEndPaging::IsOverScroll(QPointF scenePosition) const {
    if (!Scroll || !Scroll->contains(Scroll->mapFromScene(scenePosition)))
        return false;
    for (const QQuickItem* item : elementsAt(Stage::Current().DesignArea()->mapFromScene(scenePosition))) {
        if (item == Scroll || Scroll->isAncestorOf(item))
            return true;
        if (item->isEnabled() && item->inherits("QQuickMouseArea"))
            return false;
    }
    return false;
}

bool ScrollEndPaging::EndReached() const {
    if (EndVisible)
        return EndVisible();
    const auto read = [&](const char* name) { return valueOf(Scroll, name).toReal(); };
    return read("contentHeight") - Scroll->height() - std::max(read("contentY") - read("originY"), 0.0) <= Threshold;
}

void ScrollEndPaging::TryRequest() {
    RunGuarded("ScrollEndPaging", [this] {
        if (!armed || !upward || !Scroll || !CanRequest || !CanRequest() || !EndReached())
            return;
        armed = false;
        if (Request)
            Request();
    });
}

} // namespace Dravelin
