#include "game/actions/ItemMoveSelect.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "game/board/TableSight.h"
#include "net/Neighbours.h"
#include "table/cards/GameItem.h"

#include <QLineF>

namespace Dravelin {
namespace {

constexpr double ChallengeDropSeconds = 0.2;

} // namespace

void GamePlayManager::StartTimer(double fromSeconds) {
    ResetTimerAndStop();
    enableTimer = true;
    timerVal = fromSeconds;
}

void GamePlayManager::ResetTimerAndStop() {
    enableTimer = false;
    timerVal = 0;
    ShowTimer();
}

void GamePlayManager::AdvanceTimer() {
    if (!enableTimer)
        return;
    const int before = qRound(timerVal);
    timerVal += Time::Delta();
    if (timerVal > 0 && qRound(timerVal) != before)
        ShowTimer();
}

void GamePlayManager::ShowTimer() {
    setText(txtTimerGame, QString::number(m_roomSeconds.value_or(std::max(0, qRound(timerVal)))));
}

void GamePlayManager::ShowRoomClock(double share, std::optional<int> seconds) {
    setValue(imageTimeRemaining, "share", share);
    if (std::exchange(m_roomSeconds, seconds) != seconds)
        ShowTimer();
}

void GamePlayManager::ShowLine(const QString& text, double milliseconds) {
    m_lineClear.Stop();
    setRichText(txtMessage, text);
    show(txtMessage);
    if (milliseconds > 0)
        m_lineClear = After(Seconds(milliseconds / 1000), [this] { setRichText(txtMessage, QString()); });
}

void GamePlayManager::QueueMove(int seat, bool toSpeakingSpot) {
    // So far behind, the cards jump to where they belong instead.
    constexpr qsizetype MostWaitingMoves = 64;
    if (queuGotoLocation.size() >= MostWaitingMoves)
        ResetPosition();
    queuGotoLocation.enqueue({CardAt(seat).element(), toSpeakingSpot});
}

void GamePlayManager::AdvanceMoves() {
    if (!legacyTurnMove.IsRunning() && !queuGotoLocation.isEmpty())
        legacyTurnMove = StartRoutine(GotoLocation());
}

void GamePlayManager::GiveFloorTo(int seat) {
    const bool hadFloor = HasFloor();
    Publish(SelectdPlayer, seat);
    if (HasFloor() && !hadFloor)
        TableSight::instance->Call();
}

/// A card is the child of its seat's anchor, and at home at that anchor's origin.
QPointF GamePlayManager::PositionFor(const QQuickItem* card, bool onSpeakingSpot) const {
    if (!onSpeakingSpot || !locationSpeakGame || isSpotTaken)
        return {};
    return card->parentItem()->mapFromItem(locationSpeakGame, locationSpeakGame->boundingRect().center()) -
           card->boundingRect().center();
}

/// Takes the card a frame's part of its way. False once it is there.
bool GamePlayManager::StepTowards(QQuickItem* card, bool speakingSpot) const {
    const QPointF now = card->position();
    const QPointF target = PositionFor(card, speakingSpot);
    if (QLineF(now, target).length() <= 1)
        return false;
    card->setPosition(now + (target - now) * std::clamp(Time::Delta() * SpeedMove, 0.0, 1.0));
    return true;
}

Routine GamePlayManager::GotoLocation() {
    while (!queuGotoLocation.isEmpty()) {
        const Move move = queuGotoLocation.dequeue();
        while (move.card && StepTowards(move.card, move.toSpeakingSpot))
            co_await NextFrame();
    }
}

void GamePlayManager::ApplyInteractionTurn(int seat) {
    queuGotoLocation.clear();
    GiveFloorTo(seat);
    ResizeAllPlayers();
    interactionTurnMove.Stop();
    interactionTurnMove = StartRoutine(MoveAllCards());
}

Routine GamePlayManager::MoveAllCards() {
    for (bool isMoving = true; isMoving;) {
        isMoving = false;
        for (const GameItem* card : Cards())
            isMoving |= StepTowards(card->element(), card->IdInRoom == SelectdPlayer);
        if (isMoving)
            co_await NextFrame();
    }
}

/// The seats are laid out anew when the window or the room changes, and take their cards along; and panels come and go.
void GamePlayManager::KeepSpeakerOnSpot() {
    const GameItem* speaker = PlayerInstantiated.value(SelectdPlayer);
    if (speaker && !legacyTurnMove.IsRunning() && !interactionTurnMove.IsRunning() && queuGotoLocation.isEmpty())
        StepTowards(speaker->element(), true);
}

void GamePlayManager::ResetPosition() {
    queuGotoLocation.clear();
    legacyTurnMove.Stop();
    interactionTurnMove.Stop();
    for (const GameItem* card : Cards())
        card->element()->setPosition(PositionFor(card->element(), card->IdInRoom == SelectdPlayer));
}

void GamePlayManager::moveChalangeToMe(GameItem* card) {
    if (ScenarioNeighbour* scenario = GameLink::NewerScenario()) {
        scenario->ActivateAbility("day.challenge.grant", card->IdInRoom, true);
        return;
    }
    const QPointF place = centreOf(card->element());
    for (ItemMoveSelect* token : std::as_const(ActionTalk)) {
        if (!token || token->ActionType != MessageGameType::Chalenge)
            continue;
        token->MoveStartFromGameItem();
        moveCentreTo(token->piece, place);
        StartRoutine(WaitAndRaycast(token, place));
    }
}

Routine GamePlayManager::WaitAndRaycast(QPointer<ItemMoveSelect> token, QPointF place) {
    co_await Seconds(ChallengeDropSeconds);
    if (token)
        token->RayCastFromGameItem(place);
}

} // namespace Dravelin
