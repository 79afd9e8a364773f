#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Asks a list for its next page when the player pulls or wheels towards its end, at most once a gesture. Its list
/// sets the callbacks.
class ScrollEndPaging : public Component {
    Q_OBJECT
    /// A Flickable or ListView; the component's own element when not set.
    ELEMENT_AS(scroll, Scroll)
    SETTING_AS(qreal, threshold, Threshold, 110)

public:
    std::function<bool()> CanRequest;
    /// The list's own test that its end is reached, in place of the threshold.
    std::function<bool()> EndVisible;
    Action Request;

protected:
    void OnShown() override;
    void OnHidden() override;

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    bool IsOverScroll(QPointF scenePosition) const;
    bool EndReached() const;
    void TryRequest();

    QPointer<QObject> m_window;
    qreal m_pointerY = 0;
    bool armed = false;
    bool upward = false;
};

} // namespace Dravelin
