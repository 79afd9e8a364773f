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
    /// Both are 0 where the record's number is not known.
    SHOWN_VALUE(int, scenario, 0)
    SHOWN_VALUE(int, winner, 0)

public:
    void Bind(const UserGameHistory& history);
};

} // namespace Dravelin
