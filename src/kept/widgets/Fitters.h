#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Gives its element the same share of its parent that the safe area has of the screen.
class SafeAreaFitter : public Component {
    Q_OBJECT

protected:
    void OnCreated() override { Fit(); }
    void OnFrame() override { Fit(); }

private:
    void Fit();
};

/// Keeps its element as large as the whole screen, centred on its parent.
class SetFullScreenSizeUI : public Component {
    Q_OBJECT
    SETTING_AS(bool, needToRefreshLayoutGroup, NeedToRefreshLayoutGroup, true)
    ELEMENT(layoutGroupUpdate)

protected:
    void OnStarted() override;
    void OnFrame() override;

private:
    QPointer<QQuickItem> m_canvas;
    QSizeF m_canvasSize;
};

/// At the end of the frame in which it is shown, makes `rect` as high as `layoutGroup` wants to be. Each is the
/// component's own element when not set.
class HeigthFitter : public Component {
    Q_OBJECT
    ELEMENT(rect)
    ELEMENT(layoutGroup)

protected:
    void OnShown() override;
};

/// At the end of the frame in which it is shown, makes `target` a little lower than the space between two markers.
class ElementSizeSetByDumy : public Component {
    Q_OBJECT
    ELEMENT(dummyTop)
    ELEMENT(dummybottom)
    ELEMENT(target)

protected:
    void OnShown() override;
};

} // namespace Dravelin
