#include "ui/layout/ButtonHelpers.h"

namespace Dravelin {

QML_COMPONENT(CallPreviousButtonClick)
QML_COMPONENT(PushButton)

void CallPreviousButtonClick::OnCreated() {
    if (!targetButton)
        return Log::Warning("Ui", "No targetButton assigned on " + element()->objectName());
    onClick(element(), this, [this] {
        if (targetButton)
            QMetaObject::invokeMethod(targetButton, "clicked");
    });
}

void PushButton::OnStarted() {
    removeHandlers(element());
    Pushed = false;
    onClick(element(), this, [this] {
        Pushed = !Pushed;
        if (element()->isEnabled())
            emit microphoneToggled();
    });
}

} // namespace Dravelin
