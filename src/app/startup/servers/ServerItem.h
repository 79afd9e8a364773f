#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/ServerModel.h"

namespace Dravelin {

/// A row of the server list: the server's name, language and load, and the button that opens its rooms.
class ServerItem : public Component {
    Q_OBJECT
    ELEMENT(txtServerName)
    ELEMENT(txtServerLanguage)
    ELEMENT(txtServerRoomCountBusy)
    ELEMENT(btnServerConnect)
    ELEMENT(txtDetails)
    ELEMENT(rootIconBusy)
    ELEMENT(slider)
    /// Chooses the row's picture.
    SHOWN_VALUE(int, sortId, -1)

public:
    void Bind(const ServerModel& model);
    Q_INVOKABLE void Connect();

    ServerModel serverModel;
};

} // namespace Dravelin
