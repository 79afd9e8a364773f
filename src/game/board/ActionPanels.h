#pragma once

#include "game/actions/TimedPrompt.h"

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

/// The echo of an action, as the server tells it to team mates, moderators and the audience.
class PanelActionLoopBack : public TimedPrompt {
    Q_OBJECT
    ELEMENT(txtDetail)
    ELEMENT(txtNumber)

public:
    PanelActionLoopBack() : TimedPrompt(8) {}

    /// A moderator's echoes always stay until they are closed.
    void Show(const QString& txt, const QString& number, bool isForcedClode);
    Q_INVOKABLE void DestroyMe() { destroy(element()); }

protected:
    void OnTimedOut() override { DestroyMe(); }
};

/// The token by which the player votes for whoever has the floor.
class Vote : public Component {
    Q_OBJECT

public:
    Q_INVOKABLE void vote();
};

} // namespace Dravelin
