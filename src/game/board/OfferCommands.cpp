#include "game/actions/Ability.h"
#include "game/actions/ItemMoveSelect.h"
#include "game/actions/PromptPanels.h"
#include "game/board/ActionPanels.h"
#include "game/board/GameCommand.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "game/board/TableSight.h"
#include "protocol/messages/Fields.h"
#include "protocol/messages/MessageGame.h"
#include "protocol/rooms/GameKinds.h"
#include "settings/GameState.h"

namespace Dravelin {
namespace {

using Type = MessageGameType;

/// More than any role is offered at once, and more than a tray can show.
constexpr qsizetype MostOffers = 64;

/// Abandons the command when the trays are full, so that offers which nothing clears cannot pile up.
void RequireRoomForToken(const GamePlayManager& board) {
    if (board.parentAction->childItems().size() + board.parentActionDay->childItems().size() >= MostOffers)
        throw GameCommandError("The trays are full.");
}

void StoreLimit(GamePlayManager& board, const QString& ability, const ActionLimit& limit) {
    // One that cannot be read costs no ability; the server keeps to it anyway.
    const std::optional<int> number = ParseInteger(limit.limit);
    switch (limit.limitType) {
    case ActionLimit::LimitType::LimitByCount:
        if (number)
            board.limitsCount[ability] = *number;
        break;
    case ActionLimit::LimitType::LimitByOtherAction: board.limitsOtherAction[ability] = limit.limit; break;
    case ActionLimit::LimitType::LimitByRoleID:
        if (const int seat = number.value_or(Seats::None);
            Seats::IsPlayer(seat) && !board.limitsIdInRoom[ability].contains(seat))
            board.limitsIdInRoom[ability] << seat;
        break;
    }
}

/// Limits last as long as a tray has a token that they hold for.
void DropIdleLimits(GamePlayManager& board) {
    QSet<QString> offered;
    for (const QQuickItem* tray : {board.parentAction.data(), board.parentActionDay.data()})
        for (const ItemMoveSelect* token : componentsInChildren<ItemMoveSelect>(tray))
            offered.insert(MessageGame::NameOf(token->ActionType));
    const auto drop = [&](auto& limits) {
        for (const QString& ability : limits.keys())
            if (!offered.contains(ability))
                limits.remove(ability);
    };
    drop(board.limitsCount);
    drop(board.limitsOtherAction);
    drop(board.limitsIdInRoom);
}

/// A player who comes back may still have the day shots that are offered again.
void ReplaceDayShots(GamePlayManager& board, const QList<ActionList>& offers) {
    for (const ItemMoveSelect* token : componentsInChildren<ItemMoveSelect>(board.parentActionDay))
        if (std::ranges::find(offers, token->ActionType, &ActionList::action) != offers.end())
            destroy(token->element());
    DropIdleLimits(board);
}

void OfferAbilities(GamePlayManager& board, const GameCommand& command) {
    const auto offers = command.Record<QList<ActionList>>(0);
    if (offers.size() > MostOffers)
        throw GameCommandError("Too many abilities.");
    ReplaceDayShots(board, offers);
    for (const ActionList& offer : offers) {
        if (GameLink::Blocks(offer.action))
            continue;
        for (const ActionLimit& limit : offer.limits)
            StoreLimit(board, MessageGame::NameOf(offer.action), limit);
        if (const Ability* ability = Ability::Find(offer.action); ability && ability->use != Ability::Use::Talk) {
            RequireRoomForToken(board);
            board.CreateToken(*ability);
        }
    }
}

void OfferTalkTokens(GamePlayManager& board, const GameCommand& command) {
    const auto offer = [&](std::initializer_list<Type> types) {
        board.ActionTalk.removeAll(nullptr);
        for (const Type type : types) {
            RequireRoomForToken(board);
            board.ActionTalk << board.CreateToken(*Ability::Find(type));
        }
    };
    const QString& state = command.Text(0);
    if (state == "1") {
        offer({Type::Chalenge, Type::Support, Type::Hate});
    } else if (state == "2") {
        offer({Type::Support, Type::Hate});
    } else if (state == "-1") {
        for (const ItemMoveSelect* token : std::exchange(board.ActionTalk, {}))
            if (token)
                destroy(token->element());
    }
}

void OfferVote(GamePlayManager& board, const GameCommand&) {
    if (GameLink::IsWatching())
        return;
    // The button of an earlier vote would now vote for whoever has the floor.
    for (const Vote* token : componentsInChildren<Vote>(board.parentAction))
        destroy(token->element());
    if (board.HasFloor()) {
        board.SetAccused();
    } else {
        RequireRoomForToken(board);
        instantiate(board.templateVote, board.parentAction);
        TableSight::instance->Call();
    }
    setText(board.txtTimerDetailGame, "رأی‌گیری");
}

/// Its tokens take their waiting actions along. What the other tray offers stays as it is.
void Clear(GamePlayManager& board, QQuickItem* tray) {
    destroyChildren(tray);
    board.ResizeAllPlayers();
    DropIdleLimits(board);
}

void ClearTray(GamePlayManager& board, const GameCommand&) {
    Clear(board, board.parentAction);
    if (!board.panels)
        return;
    board.panels->panelNatoiiManager->Close();
    board.panels->plantBomb->Close();
}

void ConfirmAll(GamePlayManager& board) {
    // Each confirmation makes the rows anew, so their ids are taken first.
    QList<int> waiting;
    for (const PanelActionConfirm* row : componentsInChildren<PanelActionConfirm>(board.parentPanelConfirm))
        waiting << row->ObjectID;
    for (const int id : std::as_const(waiting))
        board.SendActionFromConfirmPanel(id);

    const PromptPanels& panels = *board.panels;
    if (panels.panelNatoiiManager->IsActive())
        panels.panelNatoiiManager->SendNatoii();
    if (panels.plantBomb->IsActive())
        panels.plantBomb->SendPlantBomb();
    if (panels.defuseBomb->IsActive())
        panels.defuseBomb->SendDefuseBomb();
}

void LastCall(GamePlayManager& board, const GameCommand&) {
    if (GameState::instance->AutoConfirmEnable)
        ConfirmAll(board);
    board.Actions.clear();
    board.ActionsRefrenceToObject.clear();
    board.redrawConfirmActionsPanel();
    board.limitsCount.clear();
    board.limitsOtherAction.clear();
    board.limitsIdInRoom.clear();
    board.ResizeAllPlayers();
    if (board.panels)
        board.panels->panelNatoiiManager->Close();
}

} // namespace

GameCommandHandlers OfferCommands() {
    static constexpr GameCommandHandler handlers[] = {
        {Type::TakeAction, OfferAbilities},
        {Type::DayChalenge, OfferTalkTokens},
        {Type::ShowButtonVote, OfferVote, Type::Vote},
        {Type::SendYourAction, LastCall},
        {Type::ClearActionPanel, ClearTray},
        {Type::ClearActionPanelDay, [](auto& board, auto&) { Clear(board, board.parentActionDay); }},
    };
    return handlers;
}

} // namespace Dravelin
