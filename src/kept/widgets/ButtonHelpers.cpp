#include "kept/widgets/ButtonHelpers.h"

namespace Dravelin {

QML_COMPONENT(BtnStateUIBinder)
QML_COMPONENT(CallPreviousButtonClick)
QML_COMPONENT(UiRootEnableFollower)

void CallPreviousButtonClick::OnCreated() {
    if (!targetButton)
        return Log::Warning("Ui", "No targetButton assigned on " + element()->objectName());
    onClick(element(), this, [this] {
        if (targetButton)
            QMetaObject::invokeMethod(targetButton, "clicked");
    });
}

void BtnStateUIBinder::SetState(bool state) {
    State = state;
    setShown(imgTrue, state);
    setShown(ImgFalse, !state);
}

void UiRootEnableFollower::DoEnable(bool state) {
    for (QQuickItem* button : std::as_const(btns))
        setInteractable(button, state);
    for (QQuickItem* picture : std::as_const(imgs))
        setOpacity(picture, state ? 1 : 0.2);
    for (QQuickItem* label : std::as_const(txts))
        setOpacity(label, state ? 1 : label->opacity() / 2);
}

} // namespace Dravelin
