#include "game/actions/QuestionPrompts.h"

#include "game/board/GameLink.h"

namespace Dravelin {

QML_COMPONENT(ContiniueInQuestBazporsManager)
QML_COMPONENT(MohafezQuestion)
QML_COMPONENT(NostradamoosChooseSideManager)
QML_COMPONENT(VoteNotcompleteManager)
QML_COMPONENT(LastMoveManager)

void NostradamoosChooseSideManager::Show(int countCity, int countDeraz) {
    setText(txtCountCity, QString("تیم شهروندان - %1 نفر ").arg(countCity));
    setText(txtCountDeraz, QString("تیم دراز - %1 نفر ").arg(countDeraz));
    Open();
}

void VoteNotcompleteManager::Show(int firstSeat, int secondSeat) {
    const QString caption = " بازیکن شماره %1";
    IdPlayer1 = firstSeat;
    IdPlayer2 = secondSeat;
    setText(txtPlayer1, caption.arg(IdPlayer1 + 1));
    setText(txtPlayer2, caption.arg(IdPlayer2 + 1));
    Open();
}

void LastMoveManager::Show(int idInRoom, const QList<int>& cardsId) {
    ShowPlayer(idInRoom, txtPlayerNumber, txtPlayerName);
    Publish(isChooser, idInRoom == GameLink::OwnSeat());
    destroyChildren(root);
    for (const int id : cardsId) {
        onClick(instantiate(templateCard, root), this, [this, id] {
            if (isChooser)
                Reply(MessageGame::CreateMessageLastCardSelct(id));
        });
    }
    Open();
}

void LastMoveManager::OnHidden() {
    TimedPrompt::OnHidden();
    destroyChildren(root);
}

} // namespace Dravelin
