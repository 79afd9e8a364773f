#pragma once

#include "engine/scene/Component.h"
#include "ui/floating/ClearPlace.h"

namespace Dravelin {

/// The common notice. There is no queue: a new one takes the place of the old, and stays for its own time. It stands
/// low in the scene, but keeps clear of the buttons there. It lives in the ToastView of the main scene.
class Toast : public Component {
    Q_OBJECT
    SCENE_INSTANCE(Toast, Instance)
    ELEMENT(txt)
    ELEMENT(panel)
    ELEMENT(bubble)
    /// Where the bubble may stand, in the panel; best at the bottom.
    SETTING(QRectF, allowed, {})
    SHOWN_VALUE(qreal, bottom, 0)
    SHOWN_VALUE(bool, blocksTaps, false)

public:
    /// Shows a notice that blocks nothing, if the scene has a Toast.
    static void Show(const QString& message, float timeInSec = 3);

    Q_INVOKABLE void ShowToast(const QString& message, float timeInSec = 3, bool DisableClick = false);

protected:
    void OnCreated() override;

private:
    Routine KeepClear();
    void MakeWay();

    RoutineHandle m_end;
    ClearPlace m_clearPlace;
};

} // namespace Dravelin
