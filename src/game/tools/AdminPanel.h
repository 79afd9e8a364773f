#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The short form with which those who run a room remove, silence or ban the member on a lobby seat. The main scene
/// holds the one instance.
class AdminPanel : public Component {
    Q_OBJECT
    SCENE_INSTANCE(AdminPanel, instance)
    /// One toggle a Choice, in their order.
    ELEMENTS(tgls)
    ELEMENT(txtPlayerName)

public:
    enum Choice { Remove, CloseMicrophone, Ban };

    int IdTarget = -1;

    Q_INVOKABLE void SelectPlayer(int idInRoomtarget);
    /// Selects the seat if the local player may ban its member now.
    void Offer(int seat);
    Q_INVOKABLE void SendWork();

protected:
    void OnCreated() override;

private:
    /// Whoever sat there when the panel opened, and not who may have moved in since.
    QString m_username;
};

} // namespace Dravelin
