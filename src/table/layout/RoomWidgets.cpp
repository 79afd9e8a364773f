#include "table/layout/RoomWidgets.h"

namespace Dravelin {

QML_COMPONENT(BtnStateUIBinder)
QML_COMPONENT(BtnRoleViewAnimationmanager)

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
