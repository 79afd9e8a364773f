#include "game/actions/ItemMoveSelect.h"

#include "game/actions/Ability.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "protocol/messages/MessageGame.h"
#include "protocol/rooms/GameKinds.h"
#include "table/cards/GameItem.h"
#include "ui/Toast.h"

#include <QLineF>

namespace Dravelin {
namespace {

constexpr double EnlargedFrom = 1.02;
constexpr double GlideSlowdown = 6;
/// Where a token rests on a card, in parts of the card's size from its centre: beside the face, not over it.
constexpr QPointF RestingOffset{0.3, -0.26};

void Broadcast(void (GameItem::*operation)()) {
    if (!GamePlayManager::instance)
        return;
    for (GameItem* card : GamePlayManager::instance->Cards())
        (card->*operation)();
}

QPointF RestingPlaceOn(const QQuickItem* card) {
    const QRectF bounds = boundsOf(card);
    return bounds.center() + QPointF(bounds.width() * RestingOffset.x(), bounds.height() * RestingOffset.y());
}

} // namespace

QML_COMPONENT(ItemMoveSelect)

void ActionMultipleEffect::SendBroadcastHate() {
    Broadcast(&GameItem::ShowHateButton);
}

void ActionMultipleEffect::SendBroadcastSupport() {
    Broadcast(&GameItem::ShowSupportButton);
}

void ActionMultipleEffect::SendBroadcastOffMultiple() {
    Broadcast(&GameItem::OffMultiple);
}

void ItemMoveSelect::Bind(const Ability& ability) {
    ActionType = ability.type;
    RealTimeAffect = ability.use == Ability::Use::Talk;
    checkTag = ActionType == MessageGameType::Chalenge;
    RealTimeAffectReusable = !checkTag;
    isMultipleEffect = ActionType == MessageGameType::Hate || ActionType == MessageGameType::Support;
    if (ActionType == MessageGameType::Support)
        typeActionMultipleEffect = ActionMultipleEffectType::Support;
}

void ItemMoveSelect::PointerDown(QPointF place) {
    m_pointer = place;
    Publish(canMove, true);
}

void ItemMoveSelect::PointerUp(QPointF place) {
    m_pointer = place;
    Publish(canMove, false);
    // A token that is used up has no place any more.
    const bool isAtHome = boundsOf(element()).contains(place);
    RayCast();
    if (isAtHome)
        Clicked();
}

void ItemMoveSelect::Clicked() {
    const auto previous = std::exchange(m_lastClickTime, Time::Now());
    if (!isMultipleEffect || !previous || Time::Now() - *previous > doubleClickTime)
        Toast::Show("ابزار را بکشید و روی یک بازیکن رها کنید.");
    else if (typeActionMultipleEffect == ActionMultipleEffectType::Hate)
        ActionMultipleEffect::SendBroadcastHate();
    else
        ActionMultipleEffect::SendBroadcastSupport();
}

void ItemMoveSelect::Withdraw() {
    ReleaseCard();
    Publish(canMove, false);
    backToInitPosition = true;
    if (GamePlayManager::instance)
        GamePlayManager::instance->RemoveAction(m_objectId);
}

void ItemMoveSelect::MoveStartFromGameItem() {
    Publish(canMove, false);
    backToInitPosition = false;
}

void ItemMoveSelect::RayCastFromGameItem(QPointF place) {
    ReleaseCard();
    for (QQuickItem* hit : elementsAt(place)) {
        const auto* card = componentOf<GameItem>(hit);
        if (!card || !Accepts(*card))
            continue;
        const QString command = CreateMessage(*card);
        if (command.isEmpty())
            continue;

        m_card = hit;
        hit->setScale(hit->scale() * ScaleValue);
        backToInitPosition = false;
        Publish(placed, true);
        GamePlayManager::instance->AddAction(m_objectId, command, RealTimeAffect, this, ActionType);
        // What could not be sent has gone home.
        if (placed && RealTimeAffect && !RealTimeAffectReusable)
            destroy(element());
        return;
    }
    Withdraw();
}

QString ItemMoveSelect::CreateMessage(const GameItem& target) const {
    constexpr int chosenLater = -1;
    if (!Ability::Find(ActionType) || !Seats::IsSeat(target.IdInRoom))
        return {};
    if (ActionType == MessageGameType::Chalenge)
        return MessageGame::CreateMessageChalenge(GameLink::OwnSeat(), target.IdInRoom);
    if (IsCompletedInPanel(ActionType))
        return MessageGame::Create(ActionType, target.IdInRoom, chosenLater);
    return MessageGame::Create(ActionType, target.IdInRoom);
}

bool ItemMoveSelect::Accepts(const GameItem& card) const {
    const GamePlayManager* board = GamePlayManager::instance;
    if (!board || canMove || card.element()->scale() >= EnlargedFrom)
        return false;

    const int seat = card.IdInRoom;
    const bool wantsDead = ActionType == MessageGameType::ConstantinLivePlayer;
    if (board->dyeList.contains(seat) != wantsDead || (seat == GameLink::OwnSeat() && seat == board->SelectdPlayer))
        return false;
    if (Seats::IsPlayer(seat) && board->limitsIdInRoom.value(MessageGame::NameOf(ActionType)).contains(seat))
        return false;
    return (!checkTag || board->challengeAskers.contains(seat)) && IsWithinLimits();
}

bool ItemMoveSelect::IsWithinLimits() const {
    const GamePlayManager& board = *GamePlayManager::instance;
    const QString name = MessageGame::NameOf(ActionType);
    if (board.limitsOtherAction.contains(name) && board.CountWaiting(board.limitsOtherAction[name]) > 0)
        return false;
    return !board.limitsCount.contains(name) || board.CountWaiting(name) < board.limitsCount[name];
}

void ItemMoveSelect::ReleaseCard() {
    if (m_card && m_card->scale() > 1)
        m_card->setScale(std::max(1.0, m_card->scale() / ScaleValue));
    m_card.clear();
    Publish(placed, false);
}

void ItemMoveSelect::Retire() {
    if (std::exchange(m_duringDelete, true))
        return;
    Withdraw();
    if (isMultipleEffect)
        ActionMultipleEffect::SendBroadcastOffMultiple();
}

void ItemMoveSelect::OnLateFrame() {
    if (backToInitPosition) {
        const QPointF home = centreOf(element());
        Approach(home, speed / GlideSlowdown);
        if (QLineF(centreOf(piece), home).length() < 1) {
            moveCentreTo(piece, home);
            backToInitPosition = false;
        }
    } else if (canMove) {
        Approach(m_pointer, speed);
    } else if (m_card) {
        // The card may take the floor, and the tray may close ranks, while the token lies there.
        if (const QPointF rest = RestingPlaceOn(m_card); QLineF(centreOf(piece), rest).length() >= 1)
            Approach(rest, speed / 2);
    }
}

void ItemMoveSelect::Approach(QPointF place, double factor) {
    const QPointF now = centreOf(piece);
    moveCentreTo(piece, now + (place - now) * std::clamp(Time::Delta() * factor, 0.0, 1.0));
}

} // namespace Dravelin
