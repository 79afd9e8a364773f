#include "management/ManagedBoard.h"

#include "game/board/GamePlayManager.h"
#include "net/NetworkManager.h"
#include "shell/UIManager.h"

namespace Dravelin::RoomManagementClient {

QML_COMPONENT(ManagedBoard)

namespace {

/// Steps too small to see would draw the board anew in every frame.
constexpr double ClockSteps = 500;

} // namespace

void ManagedBoard::OnCreated() {
    const auto rule = [this] { m_isToRule = true; };
    connect(bridge, &RoomManagementClientBridge::published, this, rule);
    connect(NetworkManager::instance->gameEvents, &GameEvents::gameCommand, this, rule);
}

void ManagedBoard::OnLateFrame() {
    GamePlayManager* board = GamePlayManager::instance;
    if (!board)
        return;
    Publish(canSubtractTime, bridge->RemainingMs() > StepMs);
    Publish(isVoiceGroupOn, NetworkManager::instance->VoipGroupEnabled);
    ShowClock(*board);
    board->SetSkipBlocked(bridge->ModeratorSkipBlocked());
    const RoomManagementState* room = bridge->Current();
    board->SetAbilitiesBlocked(room && room->Game && room->Game->SelfAbilitiesBlocked);
    if (bridge->IsPilotGame() && std::exchange(m_isToRule, false)) {
        board->WithdrawBlocked();
        board->WorkOutRights();
    }
    board->SetReactionsBlocked(bridge->PlayerReactionsBlocked());
    if (board->hasNoReactions)
        hide(UIManager::instance->emojiPanel);
}

void ManagedBoard::ShowClock(GamePlayManager& board) {
    const RoomManagementState* room = bridge->Current();
    const bool isRunning =
        room && room->Phase == "game" && room->Game && !room->Game->IsFinished && room->Game->WindowId;
    if (!isRunning)
        return board.ShowRoomClock(0, {});
    const int left = bridge->RemainingMs();
    const double share = room->Game->TotalMs > 0 ? double(left) / room->Game->TotalMs : 0;
    board.ShowRoomClock(std::ceil(share * ClockSteps) / ClockSteps,
                        bridge->IsPilotGame() ? std::optional((left + 999) / 1000) : std::nullopt);
}

} // namespace Dravelin::RoomManagementClient
