#include "game/actions/ChoicePrompts.h"

#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "net/NetworkManager.h"
#include "protocol/messages/MessageGame.h"
#include "protocol/rooms/ServerTables.h"
#include "ui/Toast.h"

namespace Dravelin {
namespace {

constexpr int PlainCitizen = 0;

bool PlaysSherlook() {
    constexpr int sherlookRole = 10;
    const NetworkManager& network = *NetworkManager::instance;
    return network.gameMode == GameMode::Sherlook && network.RoleIndex == sherlookRole;
}

} // namespace

QML_COMPONENT(DefuseBomb)
QML_COMPONENT(PlantBomb)
QML_COMPONENT(PanelNatoiiManager)

void ChoicePrompt::Cancel() {
    Close();
    GamePlayManager::instance->WithdrawPanelActions();
}

void ChoicePrompt::Ask(int seat, int preselected) {
    targetIdInRoom = seat;
    setItem(preselected);
    ShowPlayer(seat, txtPlayerNumber, txtPlayerName);
    show(element());
}

bool ChoicePrompt::SendChoice(MessageGameType type) {
    if (SelectedItem < 0) {
        Toast::Show("لطفا مجددا اقدام نمایید!");
        return false;
    }
    if (targetIdInRoom < 0) {
        Toast::Show("بازیکن مورد  نظر را درست انتخاب نمایید!");
        return false;
    }
    if (!GameLink::IsUp()) {
        Toast::Show("خطا در ارتباط اینترنتی شما، مجددا اقدام نمایید!");
        return false;
    }
    Reply(MessageGame::Create(type, targetIdInRoom, SelectedItem));
    return true;
}

void DefuseBomb::Show(int seat) {
    Ask(seat, 0);
    Open();
}

void PlantBomb::SendPlantBomb() {
    if (SendChoice(MessageGameType::PlantBombGozar))
        GamePlayManager::instance->UseUp(MessageGameType::PlantBombGozar);
}

void PanelNatoiiManager::Show(int seat) {
    destroyChildren(rootItems);
    for (const int role : Candidates())
        instantiate(templateRole, rootItems, {{"idRole", role}, {"text", GameLink::RoleName(role)}});
    Ask(seat, -1);
}

void PanelNatoiiManager::SendNatoii() {
    if (SendChoice(PlaysSherlook() ? MessageGameType::NatoiiSherlook : MessageGameType::Natoii))
        GamePlayManager::instance->Do(MessageGameType::ClearActionPanel);
}

QList<int> PanelNatoiiManager::Candidates() const {
    const int scenario = NetworkManager::instance->gameMode;
    QList<int> roles = ServerTables::GetCityRoleId(scenario);
    if (PlaysSherlook()) {
        roles += ServerTables::GetDerazRoleId(scenario);
    } else {
        roles += ServerTables::GetMostaghelRoleId(scenario);
        roles.removeAll(PlainCitizen);
    }
    // Whoever missed the start does not know them.
    const QList<int>& inGame = GamePlayManager::instance->rolesInGame;
    if (!DebugMode && !inGame.isEmpty())
        roles.removeIf([&](int role) { return !inGame.contains(role); });
    return roles;
}

} // namespace Dravelin
