#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

struct UserGameHistory;

/// One finished game.
class GameHistoryUIElement : public Component {
    Q_OBJECT
    ELEMENT(txtRoomName)
    ELEMENT(txtWinner)
    ELEMENT(txtSenario)
    ELEMENT(txtDate)
    ELEMENT(txtViewer)
    /// A classic game whose scenario or winner is not known has 0 there.
    SHOWN_VALUE(int, scenario, 0)
    SHOWN_VALUE(bool, isClassic, true)
    /// The city, the deraz side, then the independents; -1 when nobody has won.
    SHOWN_VALUE(int, winner, 0)

public:
    void Bind(const UserGameHistory& history);

private:
    void BindClassic(const UserGameHistory& history);
    void BindNewer(const UserGameHistory& history);
};

} // namespace Dravelin
