#pragma once

#include <QQuickItem>

namespace Dravelin {

/// Moves a tray under the finger when it holds more than can be seen at once. Only a drag that begins sideways does
/// that; any other is left to the token on which it began.
class TrayScroll : public QQuickItem {
    Q_OBJECT
    /// What cannot be seen at once.
    Q_PROPERTY(double excess READ Excess WRITE SetExcess NOTIFY moved)
    /// From 0, the tray's beginning at the right, up to the excess.
    Q_PROPERTY(double offset READ Offset WRITE MoveTo NOTIFY moved)

public:
    TrayScroll();

    double Excess() const { return m_excess; }
    void SetExcess(double excess);
    double Offset() const { return m_offset; }
    void MoveTo(double offset);

signals:
    void moved();

protected:
    bool childMouseEventFilter(QQuickItem* child, QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;

private:
    double m_excess = 0;
    double m_offset = 0;
    QPointF m_pressedAt;
    double m_offsetWhenPressed = 0;
    bool m_isDecided = false;
};

} // namespace Dravelin
