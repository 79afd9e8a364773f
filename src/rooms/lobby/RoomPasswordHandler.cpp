#include "rooms/lobby/RoomPasswordHandler.h"

#include "net/NetworkManager.h"

namespace Dravelin {

QML_COMPONENT(RoomPasswordHandler)

void RoomPasswordHandler::Join() {
    NetworkManager::instance->PasswordRoom = textOf(txtPasswordRoom);
    if (actionJoin)
        actionJoin();
    hide(element());
}

} // namespace Dravelin
