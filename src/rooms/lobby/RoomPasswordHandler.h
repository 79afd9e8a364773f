#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The prompt for a private room's password. The lobby page owns it.
class RoomPasswordHandler : public Component {
    Q_OBJECT
    ELEMENT(txtPasswordRoom)

public:
    /// What to do once the password stands in NetworkManager::PasswordRoom.
    void SetAction(Action action) { actionJoin = std::move(action); }
    Q_INVOKABLE void Join();

private:
    Action actionJoin;
};

} // namespace Dravelin
