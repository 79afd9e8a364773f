#pragma once

#include "game/actions/TimedPrompt.h"

namespace Dravelin {

/// Tells who was brought back into the game.
class ConstantinLivePlayerManager : public TimedPrompt {
    Q_OBJECT
    ELEMENT(txtPlayerName)
    ELEMENT(txtPlayerNumber)

public:
    void Show(int idInRoom);
};

/// Tells everybody a player's role.
class EfshaRoleManager : public TimedPrompt {
    Q_OBJECT
    ELEMENT(txtPlayerName)
    ELEMENT(txtPlayerNumber)
    ELEMENT(txtRoleName)

public:
    EfshaRoleManager() : TimedPrompt(5) {}
    void Show(int idInRoom, int roleID);
};

/// Tells what the seer learned of up to three players.
class NostradamoosinformationManager : public TimedPrompt {
    Q_OBJECT
    /// Each has a `number` and a `name` element.
    ELEMENTS(playerRows)
    ELEMENT(txtDerazCount)
    ELEMENT(txtShahrCount)
    ELEMENT(txtFan)

public:
    NostradamoosinformationManager() : TimedPrompt(5) {}
    void Show(const QList<int>& seats, int DerazCount, int ShahrCount, bool sidesWithDeraz);
};

/// Tells which card a last move has drawn.
class LastCardSelectManager : public TimedPrompt {
    Q_OBJECT
    ELEMENT(txtCardName)

public:
    void Show(int lastCard);
};

} // namespace Dravelin
