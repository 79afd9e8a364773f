#include "game/actions/Ability.h"
#include "game/actions/GamePlaySwipeManager.h"
#include "game/actions/ItemMoveSelect.h"
#include "game/actions/PromptPanels.h"
#include "game/board/ActionPanels.h"
#include "game/board/GameCommand.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "game/board/TableSight.h"
#include "net/NetworkManager.h"
#include "ui/Toast.h"

namespace Dravelin {
namespace {

MessageGameType TypeOf(const QString& command) {
    QStringList parameters;
    return MessageGame::TranslateMessage(command, parameters);
}

int TargetOf(const QString& command) {
    QStringList parameters;
    MessageGame::TranslateMessage(command, parameters);
    return GameCommand(parameters).Integer(0);
}

} // namespace

ItemMoveSelect* GamePlayManager::CreateToken(const Ability& ability) {
    QQuickItem* tray = ability.use == Ability::Use::DayShot ? parentActionDay : parentAction;
    auto* token = componentOf<ItemMoveSelect>(instantiate(templateAbility, tray, ability.Look()));
    if (token)
        token->Bind(ability);
    // By day an ability has time.
    if (IsNight())
        TableSight::instance->Call();
    return token;
}

void GamePlayManager::AddAction(int ObjectID, const QString& command, bool IsRealTimeAffect, ItemMoveSelect* token,
                                MessageGameType ActionType) {
    if (GameLink::Blocks(ActionType))
        return WithdrawBlocked();
    if (IsRealTimeAffect) {
        if (!GameLink::SendOrTell(command))
            token->Withdraw();
        return;
    }
    Actions[ObjectID] = command;
    ActionsRefrenceToObject[ObjectID] = token;
    if (ActionType == MessageGameType::PlantBombGozar)
        panels->plantBomb->Show(TargetOf(command));
    else if (IsCompletedInPanel(ActionType))
        panels->panelNatoiiManager->Show(TargetOf(command));
    else
        redrawConfirmActionsPanel();
}

void GamePlayManager::RemoveAction(int ObjectID) {
    ActionsRefrenceToObject.remove(ObjectID);
    if (!Actions.contains(ObjectID))
        return;
    const MessageGameType type = TypeOf(Actions.take(ObjectID));
    redrawConfirmActionsPanel();
    if (!panels)
        return;
    if (type == MessageGameType::PlantBombGozar)
        panels->plantBomb->Close();
    else if (IsCompletedInPanel(type))
        panels->panelNatoiiManager->Close();
}

void GamePlayManager::WithdrawBlocked() {
    const bool blocksVote = GameLink::Blocks(MessageGameType::Vote);
    for (const QQuickItem* tray : {parentAction.data(), parentActionDay.data()}) {
        for (const ItemMoveSelect* token : componentsInChildren<ItemMoveSelect>(tray)) {
            if (GameLink::Blocks(token->ActionType))
                destroy(token->element());
        }
        for (const Vote* token : componentsInChildren<Vote>(tray)) {
            if (blocksVote)
                destroy(token->element());
        }
    }
    for (const Ability& ability : Ability::All()) {
        if (!GameLink::Blocks(ability.type))
            continue;
        const QString name = MessageGame::NameOf(ability.type);
        limitsCount.remove(name);
        limitsOtherAction.remove(name);
        limitsIdInRoom.remove(name);
    }
    panels->HideBlocked();
    if (auto* pad = componentOf<GamePlaySwipeManager>(SwipeUI))
        pad->AllowSwipeRight(!GameLink::Blocks(MessageGameType::WantChalenge));
}

void GamePlayManager::WithdrawPanelActions() {
    for (ItemMoveSelect* token : ActionsRefrenceToObject.values())
        if (token && IsCompletedInPanel(token->ActionType))
            token->Withdraw();
}

void GamePlayManager::UseUp(MessageGameType ability) {
    for (const ItemMoveSelect* token : componentsInChildren<ItemMoveSelect>(parentAction))
        if (token->ActionType == ability && token->placed)
            destroy(token->element());
}

int GamePlayManager::CountWaiting(const QString& abilityName) const {
    return int(std::ranges::count_if(
        Actions, [&](const QString& command) { return MessageGame::NameOf(TypeOf(command)) == abilityName; }));
}

void GamePlayManager::redrawConfirmActionsPanel() {
    destroyChildren(parentPanelConfirm);
    if (!isShown(parentPanelConfirm))
        return;
    for (const auto& [id, command] : Actions.asKeyValueRange()) {
        const Ability* ability = Ability::Find(TypeOf(command));
        if (!ability || IsCompletedInPanel(ability->type) || !ActionsRefrenceToObject.value(id))
            continue;
        QQuickItem* row = instantiate(PanelConfirmInstance, parentPanelConfirm, ability->Look());
        if (auto* confirm = componentOf<PanelActionConfirm>(row))
            confirm->Show(id, TargetOf(command));
    }
}

void GamePlayManager::SendActionFromConfirmPanel(int objId) {
    if (!Actions.contains(objId) || GameLink::Blocks(TypeOf(Actions[objId])) || !GameLink::SendOrTell(Actions[objId]))
        return;
    if (const ItemMoveSelect* token = ActionsRefrenceToObject.value(objId))
        destroy(token->element());
    RemoveAction(objId);
}

void GamePlayManager::SkipTurnME() {
    if (NetworkManager::instance->neighbours.management->ModeratorSkipBlocked())
        return;
    if (ScenarioNeighbour* scenario = GameLink::NewerScenario())
        scenario->SubmitSkip();
    else
        GameLink::SendOrTell(MessageGame::CreateMessageSkip(GameLink::OwnSeat()));
}

void GamePlayManager::SendAdminReqwuest() {
    const QString notice = "ناظر را صدا زدید.";
    // Not every room confirms it.
    if (NetworkManager::instance->SendToRoom(Message::CreateMessageAdminRequest(), notice))
        Toast::Show(notice);
}

void GamePlayManager::ExitFromGame() {
    NetworkManager& network = *NetworkManager::instance;
    // The dead leave for good. A moderator may have slipped, and others go because the room is silent.
    const bool mayComeBack = !isLocalPlayerDye && !network.ViewGameMode;
    hide(btnExitGame);
    if (mayComeBack && network.roomConnection)
        network.roomConnection->EndForNow();
    network.ShutDownNetworkManager(true, false);
    if (mayComeBack)
        network.OfferLastGame();
}

} // namespace Dravelin
