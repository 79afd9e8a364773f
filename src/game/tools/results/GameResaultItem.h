#pragma once

#include "protocol/interaction/InteractionFeedback.h"
#include "protocol/rooms/GameRecords.h"
#include "table/cards/LobbyItem.h"

Q_MOC_INCLUDE("media/roles/PublicRoleImageBinding.h")

namespace Dravelin {

class PublicRoleImageBinding;

/// One kind of deed in a results row, and how often it was done.
class WorkItem : public Component {
    Q_OBJECT
    /// Takes the properties of an ability's look.
    ELEMENT(imgAction)
    ELEMENT(txtDetail)

public:
    /// An action without a token keeps the template's own emblem.
    void Bind(MessageGameType action, const QString& detail);
};

/// One row of the results: a member's card with the role played, the winnings and the deeds.
class GameResaultItem : public LobbyItem {
    Q_OBJECT
    ELEMENT(txtRoomId)
    ELEMENT(txtCup)
    ELEMENT(txtGem)
    ELEMENT(txtRole)
    REFERENCE(Dravelin::PublicRoleImageBinding, deliveredRole)
    /// Has the `cellSize` that the deeds follow.
    ELEMENT(grid)
    TEMPLATE(templateWorks)
    ELEMENT(parentWorks)
    /// For the deeds of a newer game, which are told in words: takes a `text`.
    TEMPLATE(templateInteractionWork)
    ELEMENT(parentInteractionWorks)
    SETTING_AS(QSizeF, cellSizeSingle, CellSizeSingle, QSizeF(120, 120))
    SETTING(QSizeF, cellSizeMultiple, QSizeF(75, 75))
    SETTING(QColor, colorDeraz, {})
    SETTING(QColor, colorCity, {})
    SETTING(QColor, colorOther, {})

public:
    /// A member without an award shows no role and no winnings.
    void Bind(const RoomUser& member, const Award* award, const QList<WorkDetail>& works);
    /// The row of a newer game. The winnings come later than the rest.
    void BindInteraction(const RoomUser& member, int scenarioId, const NewScenariosClient::InteractionFinalRole& role,
                         const Award* award, const QList<NewScenariosClient::InteractionWork>& works);
    Q_INVOKABLE void ShowProperties();

private:
    void BindRole(bool modern, int scenario, int role);
    QColor SideColour(int scenario, const Award& award) const;
    void BindWorks(const QList<WorkDetail>& works);
};

} // namespace Dravelin
