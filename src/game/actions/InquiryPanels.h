#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Announces that an inquiry is being asked.
class PanelInqury : public Component {
    Q_OBJECT

public:
    static constexpr int UsualTime = 6000;

    /// Shows the panel for the whole seconds of that many milliseconds, counted from this call.
    void Show(int timeToshow);

    int timeToClose = UsualTime;

private:
    RoutineHandle m_closing;
};

/// The answer to an inquiry: how many players of each side have left the game.
class PanelInquryResault : public PanelInqury {
    Q_OBJECT
    ELEMENT(txtDeathCount)
    ELEMENT(txtShahrvandDeathCount)
    ELEMENT(txtDerazDeathCount)
    /// Its parent is the row that only some scenarios show.
    ELEMENT(txtMostaghelDeathCount)

public:
    /// Whether the running scenario counts its independents apart from the citizens.
    static bool CountsIndependents();

    void Show(int deathCount, int shahrvandDeathcount, int derazDeathCount, int timeToshow, int mostaghelDeathCount);
};

} // namespace Dravelin
