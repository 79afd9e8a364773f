#include "game/board/BtnRoleViewAnimationmanager.h"

namespace Dravelin {

QML_COMPONENT(BtnRoleViewAnimationmanager)

void BtnRoleViewAnimationmanager::Turn(bool front) {
    isFront = front;
    setValue(controllerFront, "isFront", front);
    setValue(controllerBack, "isFront", !front);
    setInteractable(controllerFront, front);
    setInteractable(controllerBack, !front);
}

} // namespace Dravelin
