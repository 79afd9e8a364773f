#include "game/board/ActionPanels.h"

#include "game/actions/ItemMoveSelect.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "net/Neighbours.h"
#include "protocol/messages/MessageGame.h"

namespace Dravelin {

QML_COMPONENT(PanelActionConfirm)
QML_COMPONENT(Vote)

void PanelActionConfirm::Show(int objID, int targetSeat) {
    ObjectID = objID;
    idAffect = targetSeat;
    setText(txtIdInRoom, QString::number(idAffect + 1));
}

void PanelActionConfirm::SendConfirm() {
    GamePlayManager::instance->SendActionFromConfirmPanel(ObjectID);
}

void PanelActionConfirm::Withdraw() {
    if (ItemMoveSelect* token = GamePlayManager::instance->ActionsRefrenceToObject.value(ObjectID))
        token->Withdraw();
}

void Vote::vote() {
    if (ScenarioNeighbour* scenario = GameLink::NewerScenario())
        scenario->SubmitOrdinaryVote();
    else if (GameLink::SendOrTell(MessageGame::CreateMessageVote(GamePlayManager::instance->SelectdPlayer, true)))
        destroy(element());
}

} // namespace Dravelin
