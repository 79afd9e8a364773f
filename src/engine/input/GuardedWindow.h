#pragma once

#include <QPointer>
#include <QQuickWindow>

class QPointerEvent;

namespace Dravelin {

/// The game's window. It drops a press of mouse or finger that comes within 0.7 seconds of the last one and lands on
/// what has come there meanwhile: another page or dialog, or another control under the same finger. It was not meant
/// for that, unless the same control has lain there all the time. For a page or dialog that the last press itself has
/// opened, the time begins when it was first drawn.
class GuardedWindow : public QQuickWindow {
protected:
    bool event(QEvent* event) override;

private:
    static constexpr quint64 TimeToSee = 700;

    bool Drops(const QPointerEvent& press);
    /// Hands the event on to the scene, and notes what that opens.
    bool Deliver(QPointerEvent& event);

    QPointer<QObject> m_frontAtPress;
    /// None once it is hidden: when it comes back, it may ask something else.
    QPointer<QQuickItem> m_pressed;
    QMetaObject::Connection m_whenHidden;
    QPointF m_place;
    /// Whoever drags or flicks may do so again at once, also in a list that has moved on.
    bool m_isTap = false;
    /// In milliseconds; long before the first press there is.
    quint64 m_pressedAt = -TimeToSee;
    bool m_drops = false;

    /// What a press has opened, when, and for how many milliseconds it was not drawn yet.
    QPointer<QObject> m_opened;
    quint64 m_openedAt = 0;
    quint64 m_unseen = 0;
};

} // namespace Dravelin
