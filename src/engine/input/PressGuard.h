#pragma once

#include <QObject>
#include <QPointer>

class QQuickWindow;

namespace Dravelin {

/// Drops a press of mouse or finger that comes within 0.7 seconds of the last one and lands on a page or dialog that
/// has come to the front meanwhile: it was not meant for what lies there now. The window owns it.
class PressGuard : public QObject {
public:
    explicit PressGuard(QQuickWindow* window);

    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    static constexpr quint64 TimeToSee = 700;

    bool Drops(quint64 pressedAt);

    QPointer<QObject> m_frontAtPress;
    /// In milliseconds; long before the first press there is.
    quint64 m_pressedAt = -TimeToSee;
    bool m_drops = false;
};

} // namespace Dravelin
