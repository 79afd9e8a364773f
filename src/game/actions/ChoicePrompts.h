#pragma once

#include "game/actions/TimedPrompt.h"
#include "protocol/messages/MessageType.h"

namespace Dravelin {

/// A panel that sends a seat together with one value that the player picks: a code or a role.
class ChoicePrompt : public TimedPrompt {
    Q_OBJECT
    Q_PROPERTY(int selectedItem MEMBER SelectedItem NOTIFY published)
    ELEMENT(txtPlayerName)
    ELEMENT(txtPlayerNumber)

public:
    Q_INVOKABLE void setItem(int id) { Publish(SelectedItem, id); }
    /// Closes, and takes back the token whose drop opened the panel.
    Q_INVOKABLE void Cancel();

    int SelectedItem = -1;
    int targetIdInRoom = -1;

protected:
    /// Shows the panel without a countdown.
    void Ask(int seat, int preselected);
    /// Whether the choice went out and the panel closed; otherwise the player was told why not.
    bool SendChoice(MessageGameType type);
};

/// Asks for the code that defuses the bomb at a seat.
class DefuseBomb : public ChoicePrompt {
    Q_OBJECT

public:
    void Show(int seat);
    Q_INVOKABLE void SendDefuseBomb() { SendChoice(MessageGameType::DefuseBomb); }
};

/// Asks for the code of the bomb that the player has put on a seat.
class PlantBomb : public ChoicePrompt {
    Q_OBJECT

public:
    void Show(int seat) { Ask(seat, 0); }
    Q_INVOKABLE void SendPlantBomb();
};

/// Asks which role the player believes a seat to hold.
class PanelNatoiiManager : public ChoicePrompt {
    Q_OBJECT
    ELEMENT(rootItems)
    /// Takes `idRole` and `text`.
    TEMPLATE(templateRole)
    /// Lists the scenario's roles whether or not this game has them.
    SETTING_AS(bool, debugMode, DebugMode, false)

public:
    void Show(int seat);
    Q_INVOKABLE void SendNatoii();

protected:
    void OnHidden() override { destroyChildren(rootItems); }

private:
    QList<int> Candidates() const;
};

} // namespace Dravelin
