#include "engine/input/OneFinger.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <QStyleHints>

namespace Dravelin {

/// The application hears an event before the window's own filters, which are to see what the scene sees.
OneFinger::OneFinger(QQuickWindow* window) : QObject(window) {
    qGuiApp->installEventFilter(this);
}

bool OneFinger::eventFilter(QObject* watched, QEvent* event) {
    if (watched != parent())
        return false;
    switch (event->type()) {
    case QEvent::MouseButtonPress: Cancel(); return false;
    case QEvent::TouchBegin:
    case QEvent::TouchUpdate:
    case QEvent::TouchEnd:
        // What is sent from here is not spontaneous.
        if (!event->spontaneous())
            return false;
        Follow(*static_cast<QTouchEvent*>(event));
        event->accept();
        return true;
    case QEvent::TouchCancel: m_finger = None; return false;
    default: return false;
    }
}

void OneFinger::Follow(QTouchEvent& touch) {
    // No other finger is down yet.
    if (touch.type() == QEvent::TouchBegin)
        m_finger = None;
    if (const QEventPoint* finger = touch.pointById(m_finger)) {
        if (finger->state() == QEventPoint::Updated) {
            const double way = (finger->position() - m_place).manhattanLength();
            if (way >= QGuiApplication::styleHints()->startDragDistance()) {
                m_place = finger->position();
                m_movedAt = touch.timestamp();
            }
            Send(QEvent::TouchUpdate, touch, *finger);
        } else if (finger->state() == QEventPoint::Released) {
            m_finger = None;
            Send(QEvent::TouchEnd, touch, *finger);
        }
    }
    for (const QEventPoint& point : touch.points())
        if (point.state() == QEventPoint::Pressed)
            Press(touch, point);
}

void OneFinger::Press(QTouchEvent& touch, const QEventPoint& finger) {
    const QEventPoint* earlier = touch.pointById(m_finger);
    if (earlier && touch.timestamp() - m_movedAt < LongestStop)
        return;
    if (earlier && touch.timestamp() - m_pressedAt < LongestTap)
        Send(QEvent::TouchEnd, touch,
             {m_finger, QEventPoint::Released, earlier->scenePosition(), earlier->globalPosition()});
    else
        Cancel();
    m_finger = finger.id();
    m_screen = touch.pointingDevice();
    m_place = finger.position();
    m_pressedAt = touch.timestamp();
    m_movedAt = m_pressedAt - LongestStop;

    // Qt 6.4 takes the second of two quick taps away from an item that does not care for double taps.
    QStyleHints* hints = QGuiApplication::styleHints();
    const int interval = hints->mouseDoubleClickInterval();
    hints->setMouseDoubleClickInterval(0);
    Send(QEvent::TouchBegin, touch, finger);
    hints->setMouseDoubleClickInterval(interval);
}

void OneFinger::Cancel() {
    if (std::exchange(m_finger, None) == None || !m_screen)
        return;
    QTouchEvent event(QEvent::TouchCancel, m_screen);
    QCoreApplication::sendEvent(parent(), &event);
}

void OneFinger::Send(QEvent::Type type, const QTouchEvent& touch, const QEventPoint& finger) const {
    QTouchEvent event(type, touch.pointingDevice(), touch.modifiers(), {finger});
    event.setTimestamp(touch.timestamp());
    QCoreApplication::sendEvent(parent(), &event);
}

} // namespace Dravelin
