#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Fades its element in and out.
class PanelCoseOpenAnimate : public Component {
    Q_OBJECT
    SETTING(qreal, speed, 10)

public:
    /// Whether the element was shown when the scene started.
    bool isOpen = false;

    Q_INVOKABLE void InitElement();
    /// Fades a panel in that can hardly be seen, and any other out.
    Q_INVOKABLE void OpenClose();

protected:
    void OnStarted() override;

private:
    Routine FadeIn();
    Routine FadeOut();

    /// What fades; unknown until the panel was first shown.
    QPointer<QQuickItem> cg;
};

} // namespace Dravelin
