#include "game/actions/GamePlaySwipeManager.h"

#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "net/NetworkManager.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "table/emoji/EmoiPanel.h"
#include "ui/Toast.h"

#include <cmath>

namespace Dravelin {

QML_COMPONENT(GamePlaySwipeManager)

namespace {
/// The manager, while there is a room to send to.
NetworkManager* RunningNetwork() {
    NetworkManager* network = NetworkManager::instance;
    return network->isRuning && network->roomConnection ? network : nullptr;
}

void AskForChallenge(const RoomConnection& room) {
    const GamePlayManager* board = GamePlayManager::instance;
    if (!board)
        return;
    const auto last = Dal::GetLastChalenge();
    const QUuid& identity = room.roomDetail.roomIdentity;
    const bool hadOneToday = last && last->lastChalengeDay == board->NumberDay && !identity.isNull() &&
                             last->guidRoom == identity.toString(QUuid::WithoutBraces);
    if (hadOneToday || board->GotChanleng)
        Toast::Show(
            "شما امروز چالش دریافت کرده اید؛ تا فردا نمی‌توانید درخواست چالش دهید!");
    else
        GameLink::SendOrTell(MessageGame::CreateMessageWantChalenge(board->SelectdPlayer, room.MyIDInRoom));
}
} // namespace

void GamePlaySwipeManager::OnShown() {
    const bool withButtons = GameState::instance->ButtonLikeEnable;
    setShown(btnLike, withButtons);
    setShown(btnDislike, withButtons);
}

void GamePlaySwipeManager::PointerDown(QPointF place) {
    if (!IsPointerEnable)
        return;
    Publish(drawLine, true);
    PointerMoved(place);
}

void GamePlaySwipeManager::PointerMoved(QPointF place) {
    if (drawLine)
        Publish(stroke, place - element()->mapFromItem(center, center->boundingRect().center()));
}

void GamePlaySwipeManager::PointerUp(QPointF place) {
    PointerMoved(place);
    const Direction direction = IsPointerEnable ? Candidate() : Nowhere;
    const bool isTap = drawLine && std::hypot(stroke.x(), stroke.y()) < minSwipLength;
    PointerUpWithoutDetecct();

    if (direction == Leftwards && EnableSwipeLeft)
        SwipLeft();
    else if (direction == Rightwards && EnableSwipeRight)
        SwipRight();
    else if (direction == Upwards)
        SwipUp();
    else if (direction == Downwards)
        SwipDown();
    else if (isTap)
        Toast::Show("برای واکنش، از وسط به سمت نشان دلخواه بکشید.");
}

GamePlaySwipeManager::Direction GamePlaySwipeManager::Candidate() const {
    const double length = std::hypot(stroke.x(), stroke.y());
    if (!drawLine || length < minSwipLength || length > MaxSwipLength)
        return Nowhere;
    if (std::abs(stroke.x()) >= std::abs(stroke.y()))
        return stroke.x() < 0 ? Leftwards : Rightwards;
    return stroke.y() < 0 ? Upwards : Downwards;
}

void GamePlaySwipeManager::SwipLeft() {
    if (NetworkManager::instance->neighbours.management->PlayerReactionsBlocked())
        return;
    const UIManager& ui = *UIManager::instance;
    const bool inGame = NetworkManager::instance->phase == Phase::Game;
    if (auto* lobbyPanel = componentOf<EmoiPanel>(ui.emojiPanelLobby); lobbyPanel && !inGame)
        lobbyPanel->loadEmojies();
    show(inGame ? ui.emojiPanel : ui.emojiPanelLobby);
    lastTime = Time::Real();
    DisableFor3Secound();
}

void GamePlaySwipeManager::SwipRight() {
    ScenarioNeighbour* scenario = GameLink::NewerScenario();
    if (scenario && NetworkManager::instance->phase == Phase::Game)
        return scenario->SubmitChallengeRequest();
    if (const NetworkManager* network = RunningNetwork()) {
        if (network->phase == Phase::lobby)
            network->roomConnection->SendAsyncFrame(Message::CreateMessageHandUp(network->MyIdInRoom()));
        else
            AskForChallenge(*network->roomConnection);
    }
    DisableFor3Secound();
}

void GamePlaySwipeManager::Judge(bool likes) {
    if (Time::Real() < lastTime + DelaySwipUPDOWN)
        return;
    const NetworkManager* network = RunningNetwork();
    if (network) {
        RoomConnection& room = *network->roomConnection;
        const int seat = room.MyIDInRoom;
        if (network->phase == Phase::lobby)
            room.SendAsyncFrame(likes ? Message::CreateMessageLike(seat) : Message::CreateMessageDisLike(seat));
        else
            room.SendAsyncFrameGameMessage(likes ? MessageGame::CreateMessageLike(seat)
                                                 : MessageGame::CreateMessageDisLike(seat));
    }
    if (likes || network)
        lastTime = Time::Real();
    DisableFor3Secound();
}

// A lock that begins during another ends with that one.
void GamePlaySwipeManager::DisableFor3Secound() {
    Publish(IsPointerEnable, false);
    if (!m_unlock.IsRunning())
        m_unlock.Start(LockSeconds, [this] { Publish(IsPointerEnable, true); });
}

} // namespace Dravelin
