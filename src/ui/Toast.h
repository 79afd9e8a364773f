#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The common notice. There is no queue: a new one takes the place of the old, and stays for its own time. It lives in
/// the ToastView of the main scene.
class Toast : public Component {
    Q_OBJECT
    SCENE_INSTANCE(Toast, Instance)
    ELEMENT(txt)
    ELEMENT(panel)
    SHOWN_VALUE(bool, blocksTaps, false)

public:
    /// Shows a notice that blocks nothing, if the scene has a Toast.
    static void Show(const QString& message, float timeInSec = 3);

    Q_INVOKABLE void ShowToast(const QString& message, float timeInSec = 3, bool DisableClick = false);

protected:
    void OnCreated() override;

private:
    RoutineHandle m_end;
};

} // namespace Dravelin
