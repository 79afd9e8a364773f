#include "game/board/GamePlayManager.h"

#include "game/actions/GamePlaySwipeManager.h"
#include "game/actions/ItemMoveSelect.h"
#include "game/actions/PromptPanels.h"
#include "game/board/ActionEchoes.h"
#include "game/board/GameCommand.h"
#include "game/board/GameLink.h"
#include "protocol/management/RoomManagement.h"
#include "protocol/messages/MessageGame.h"
#include "protocol/rooms/GameKinds.h"
#include "shell/audio/Narator.h"
#include "table/cards/CardEvents.h"
#include "table/cards/GameItem.h"
#include "talk/room/ZVoip.h"
#include "voice/capture/SharedVoiceControlScope.h"

#include <QScopedValueRollback>

namespace Dravelin {
namespace {

const GameCommandHandler* HandlerOf(MessageGameType type) {
    for (const GameCommandHandlers subject : {DayCycleCommands(), SeatCommands(), OfferCommands(), PromptCommands()})
        if (const auto found = std::ranges::find(subject, type, &GameCommandHandler::type); found != subject.end())
            return &*found;
    return nullptr;
}

} // namespace

QML_COMPONENT(GamePlayManager)

void GamePlayManager::OnCreated() {
    connect(&CardEvents::Get(), &CardEvents::challengeMoved, this, &GamePlayManager::moveChalangeToMe);
}

void GamePlayManager::Do(MessageGameType type, const QStringList& Params) {
    if (HandlerOf(type))
        EnqueueGameAction([this, type, Params] { DoNow(type, Params); });
}

void GamePlayManager::DoNow(MessageGameType type, const QStringList& Params) {
    const GameCommandHandler* handler = HandlerOf(type);
    if (!handler || GameLink::Blocks(handler->answer))
        return;
    try {
        handler->handle(*this, GameCommand(Params));
    } catch (const std::exception& error) {
        Log::Warning("Game", QString("%1 was abandoned: %2").arg(MessageGame::NameOf(type), error.what()));
        SharedVoiceControlScope::Fail();
    }
}

void GamePlayManager::EnqueueGameAction(Action action) {
    const std::scoped_lock lock(m_queueLock);
    if (action)
        queueMainThread.enqueue(SharedVoiceControlScope::Wrap(std::move(action)));
}

Action GamePlayManager::TakeQueuedAction() {
    const std::scoped_lock lock(m_queueLock);
    return queueMainThread.isEmpty() ? Action() : queueMainThread.dequeue();
}

void GamePlayManager::RunQueuedActions() {
    if (m_runningQueue)
        return;
    const QScopedValueRollback running(m_runningQueue, true);
    while (const Action action = TakeQueuedAction())
        RunGuarded("GamePlayManager", action);
}

void GamePlayManager::ClearQueueMainThread() {
    // Declared first, so that what the actions hold is released outside the lock.
    QQueue<Action> dropped;
    const std::scoped_lock lock(m_queueLock);
    dropped.swap(queueMainThread);
}

void GamePlayManager::OnFrame() {
    RunQueuedActions();
    AdvanceTimer();
    AdvanceMoves();
}

void GamePlayManager::ResetGame() {
    ClearQueueMainThread();
    StopAllRoutines();
    DoNow(MessageGameType::ClearActionPanel);
    DoNow(MessageGameType::ClearActionPanelDay);
    m_isPaused.reset();
    ResetTransientPresentation();
    ResetTimerAndStop();
    parentLoopBack->Clear();
    setText(txtTimerDetailGame, {});
    setText(txtNumberDayGame, {});
    hide(SwipeUI);
    if (auto* pad = componentOf<GamePlaySwipeManager>(SwipeUI))
        pad->AllowSwipeRight(true);

    SetTime(GameTime::None);
    SetLocalPlayerDead(false);
    NumberDay = -1;
    GotChanleng = false;
    swipeStateBackup = false;
    PlayerInstantiated.clear();
    dyeList.clear();
    challengeAskers.clear();
    rolesInGame.clear();
    Actions.clear();
    ActionTalk.clear();
    WinnerID = -1;
    awards.clear();
    WorksList.clear();
}

void GamePlayManager::SetTime(int phase) {
    Publish(time, phase);
    if (ZVoip::instance)
        ZVoip::instance->isNight = IsNight();
}

void GamePlayManager::HideAllPanels() {
    if (panels)
        panels->HideAll();
}

void GamePlayManager::ResetTransientPresentation() {
    SetSpeaker(Seats::None);
    ResetPosition();
    ResizeAllPlayers();
    ShowLine({}, 0);
    hide(txtMessage);
    HideAllPanels();
    Narator::instance->ClearPendingPresentation();
}

GameItem* GamePlayManager::FindCard(int seat) const {
    return seat < Seats::PlayerCount ? PlayerInstantiated.value(seat).data()
                                     : qobject_cast<GameItem*>(ZVoip::CardOf(seat));
}

GameItem& GamePlayManager::CardAt(int seat) const {
    GameItem* card = FindCard(seat);
    if (!card)
        throw GameCommandError("The seat has no card.");
    return *card;
}

QList<GameItem*> GamePlayManager::Cards() const {
    QList<GameItem*> cards;
    for (GameItem* card : PlayerInstantiated)
        if (card)
            cards << card;
    return cards;
}

void GamePlayManager::SetstateInternetDisconnect(int IdInRoom, bool state) {
    if (GameItem* card = FindCard(IdInRoom))
        card->InternetState(state);
}

void GamePlayManager::ResizeAllPlayers() {
    for (const GameItem* card : Cards())
        setScale(card->element(), 1);
}

void GamePlayManager::HideChalengeAllPlayers() {
    for (GameItem* card : Cards())
        card->ChalengeHide();
}

void GamePlayManager::SetSpeaker(int seat) {
    GiveFloorTo(seat);
    m_isAccused = false;
    WorkOutRights();
}

void GamePlayManager::SetAccused() {
    m_isAccused = true;
    WorkOutRights();
}

void GamePlayManager::WorkOutRights() {
    if (const bool mayResume = GameLink::Allows(RoomAction::Resume); mayResume != GameLink::Allows(RoomAction::Pause))
        m_isPaused = mayResume;
    const bool isModerator = Seats::IsModerator(GameLink::OwnSeat());
    SetRights(!m_isAccused && (HasFloor() || isModerator), isModerator && m_isPaused != true,
              isModerator && m_isPaused != false);
}

void GamePlayManager::SetRights(bool skip, bool pause, bool resume) {
    Publish(canSkip, skip);
    Publish(canPause, pause);
    Publish(canResume, resume);
}

void GamePlayManager::SetLocalPlayerDead(bool dead) {
    Publish(isLocalPlayerDye, dead);
    setShown(btnExitGame, dead);
    if (dead) {
        hide(SwipeUI);
        swipeStateBackup = false;
    }
}

bool GamePlayManager::HasFloor() const {
    return SelectdPlayer >= 0 && SelectdPlayer == GameLink::OwnSeat();
}

QString GamePlayManager::SpeakerName() const {
    return GameLink::DisplayNameAt(SelectdPlayer);
}

} // namespace Dravelin
