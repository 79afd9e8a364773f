#pragma once

#include <QPointer>
#include <QTouchEvent>

class QQuickWindow;

namespace Dravelin {

/// Gives the scene one finger at a time, as it has one mouse: the last that came down, so that a resting thumb is never
/// in the way and no second finger reaches past a dialog. The finger before it has then tapped, as thumbs that take
/// turns do, or loses what it held if it was down for longer; only one that is moving keeps all others out. The window
/// owns it.
class OneFinger : public QObject {
public:
    explicit OneFinger(QQuickWindow* window);

    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    /// In milliseconds; a finger that has stopped for longer is at rest.
    static constexpr quint64 LongestStop = 1000;
    static constexpr quint64 LongestTap = 300;
    static constexpr int None = -1;

    void Follow(QTouchEvent& touch);
    void Press(QTouchEvent& touch, const QEventPoint& finger);
    void Cancel();
    void Send(QEvent::Type type, const QTouchEvent& touch, const QEventPoint& finger) const;

    int m_finger = None;
    QPointer<const QPointingDevice> m_screen;
    quint64 m_pressedAt = 0;
    /// Where and when the finger last got any further.
    QPointF m_place;
    quint64 m_movedAt = 0;
};

} // namespace Dravelin
