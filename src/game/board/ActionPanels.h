#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// One row of the confirm list. The board makes all rows anew at each change of the list.
class PanelActionConfirm : public Component {
    Q_OBJECT
    ELEMENT(txtIdInRoom)

public:
    void Show(int objID, int targetSeat);
    Q_INVOKABLE void SendConfirm();
    /// Sends the row's token home instead.
    Q_INVOKABLE void Withdraw();

    int ObjectID = 0;
    int idAffect = -1;
};

/// The token by which the player votes for whoever has the floor.
class Vote : public Component {
    Q_OBJECT

public:
    Q_INVOKABLE void vote();
};

} // namespace Dravelin
