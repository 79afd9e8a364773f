#pragma once

#include <QObject>
#include <QPointF>
#include <QPointer>

class QPointerEvent;
class QQuickWindow;

namespace Dravelin {

/// Drops a press of mouse or finger that comes within 0.7 seconds of the last one, in the same place, and lands on a
/// page or dialog that has come to the front meanwhile: it was not meant for what lies there now. Only a next page's
/// way back can be meant, unless the two are a double click. The window owns it.
class PressGuard : public QObject {
public:
    explicit PressGuard(QQuickWindow* window);

    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    static constexpr quint64 TimeToSee = 700;
    static constexpr quint64 DoubleClickTime = 250;

    bool Drops(const QPointerEvent& press);

    QQuickWindow* m_window;
    QPointer<QObject> m_frontAtPress;
    /// In milliseconds; long before the first press there is.
    quint64 m_pressedAt = -TimeToSee;
    QPointF m_place;
    bool m_drops = false;
};

} // namespace Dravelin
