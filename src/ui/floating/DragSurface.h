#pragma once

#include <QQuickItem>

namespace Dravelin {

/// Tells a tap from a drag of the primary button, anywhere on its parent. It lies behind the parent's other children,
/// so that a press on a control among them is that control's. Places are those of the window.
class DragSurface : public QQuickItem {
    Q_OBJECT

public:
    explicit DragSurface(QQuickItem* parent);

    bool IsDragging() const { return m_state == State::Dragging; }
    /// Forgets the gesture under way without announcing its end.
    void Abandon() { m_state = State::Idle; }

signals:
    void tapped();
    void dragBegan(QPointF pressedAt);
    void dragged(QPointF place);
    /// Also when the drag is cut short.
    void dragEnded();

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseUngrabEvent() override;

private:
    enum class State { Idle, Pressed, Dragging };

    State m_state = State::Idle;
    QPointF m_pressedAt;
};

} // namespace Dravelin
