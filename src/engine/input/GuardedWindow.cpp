#include "engine/input/GuardedWindow.h"

#include "core/Time.h"
#include "engine/input/BackHandler.h"
#include "engine/scene/Stage.h"

#include <QGuiApplication>
#include <QPointerEvent>
#include <QStyleHints>
#include <private/qquickitem_p.h>

namespace Dravelin {

namespace {

/// In the design area. A finger seldom hits the same spot twice, and the smallest button is twice as wide.
constexpr qreal FingerWidth = 60;

bool AreNear(QPointF place, QPointF other) {
    return (place - other).manhattanLength() < FingerWidth * Stage::Current().DesignArea()->scale();
}

QPointF PlaceOf(const QPointerEvent& event) {
    return event.points().first().scenePosition();
}

/// What takes a press at that place of the window. An element with pointer handlers accepts all buttons, as a mouse
/// area may, but lets what lies behind it have them.
QQuickItem* ControlAt(QPointF place) {
    const QList<QQuickItem*> elements = elementsAt(Stage::Current().DesignArea()->mapFromScene(place));
    const auto control = std::ranges::find_if(elements, [](const QQuickItem* element) {
        const Qt::MouseButtons buttons = element->acceptedMouseButtons();
        return element->isEnabled() && buttons.testFlag(Qt::LeftButton) &&
               (buttons != Qt::AllButtons || element->inherits("QQuickMouseArea"));
    });
    return control == elements.end() ? nullptr : *control;
}

/// Qt 6.11 hands an element no press from outside it when all that it holds lay inside at an earlier one. What has
/// moved out since, as a token onto a card, would be out of reach.
void ForgetBounds(auto* element) {
    if constexpr (requires { element->eventHandlingChildrenWithinBoundsSet; }) {
        element->eventHandlingChildrenWithinBoundsSet = false;
        for (QQuickItem* child : element->childItems)
            ForgetBounds(QQuickItemPrivate::get(child));
    }
}

} // namespace

bool GuardedWindow::event(QEvent* event) {
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin:
        ForgetBounds(QQuickItemPrivate::get(contentItem()));
        m_drops = Drops(*static_cast<QPointerEvent*>(event));
        return m_drops || Deliver(*static_cast<QPointerEvent*>(event));
    case QEvent::MouseButtonRelease:
    case QEvent::TouchEnd:
        m_isTap &= (PlaceOf(*static_cast<QPointerEvent*>(event)) - m_place).manhattanLength() <
                   QGuiApplication::styleHints()->startDragDistance();
        return (m_drops && event->type() == QEvent::TouchEnd) || Deliver(*static_cast<QPointerEvent*>(event));
    // These belong to the last press.
    case QEvent::MouseButtonDblClick:
    case QEvent::TouchUpdate: return m_drops || QQuickWindow::event(event);
    default: return QQuickWindow::event(event);
    }
}

bool GuardedWindow::Drops(const QPointerEvent& press) {
    const QPointF place = PlaceOf(press);
    const bool isSamePlace = AreNear(place, m_place);
    QObject* front = BackHandler::Front();
    QQuickItem* control = ControlAt(place);
    const bool isNew = control != m_pressed && (front != m_frontAtPress || (m_isTap && isSamePlace));
    const bool drops = isNew && (press.timestamp() - m_pressedAt < TimeToSee ||
                                 (front == m_opened && press.timestamp() - m_openedAt < m_unseen + TimeToSee));
    // Whoever aims anew has begun to look.
    if (!drops || isSamePlace)
        m_pressedAt = press.timestamp();
    if (drops)
        return true;
    m_frontAtPress = front;
    m_pressed = control;
    disconnect(m_whenHidden);
    if (control)
        m_whenHidden = connect(control, &QQuickItem::visibleChanged, this, [this] { m_pressed = nullptr; });
    m_place = place;
    m_isTap = true;
    return false;
}

bool GuardedWindow::Deliver(QPointerEvent& event) {
    const quint64 count = BackHandler::ShownCount();
    const auto begin = Time::Steady();
    const bool isHandled = QQuickWindow::event(&event);
    if (count == BackHandler::ShownCount())
        return isHandled;

    m_opened = BackHandler::Front();
    m_openedAt = event.timestamp();
    const auto see = [this, begin] {
        m_unseen = std::chrono::duration_cast<std::chrono::milliseconds>(Time::Steady() - begin).count();
    };
    see();
    connect(this, &QQuickWindow::frameSwapped, this, see, Qt::SingleShotConnection);
    return isHandled;
}

} // namespace Dravelin
