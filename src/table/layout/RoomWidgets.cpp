#include "table/layout/RoomWidgets.h"

namespace Dravelin {

QML_COMPONENT(UiRootEnableFollower)
QML_COMPONENT(BtnStateUIBinder)
QML_COMPONENT(BtnRoleViewAnimationmanager)

void UiRootEnableFollower::DoEnable(bool state) {
    for (QQuickItem* button : std::as_const(btns))
        setInteractable(button, state);
    for (QQuickItem* picture : std::as_const(imgs))
        setOpacity(picture, state ? 1 : 0.2);
    for (QQuickItem* label : std::as_const(txts))
        setOpacity(label, state ? 1 : label->opacity() / 2);
}

void BtnStateUIBinder::SetState(bool state) {
    State = state;
    setShown(imgTrue, state);
    setShown(ImgFalse, !state);
}

void BtnRoleViewAnimationmanager::Turn(bool front) {
    isFront = front;
    setValue(controllerFront, "isFront", front);
    setValue(controllerBack, "isFront", !front);
    setInteractable(controllerFront, front);
    setInteractable(controllerBack, !front);
}

} // namespace Dravelin
