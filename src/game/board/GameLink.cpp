#include "game/board/GameLink.h"

#include "media/roles/SelfRoleUi.h"
#include "net/NetworkManager.h"
#include "protocol/management/RoomManagement.h"
#include "settings/GameState.h"

namespace Dravelin {

bool GameLink::IsUp() {
    return NetworkManager::instance && NetworkManager::instance->IsRoomLinkUp();
}

bool GameLink::SendOrTell(const QString& command) {
    return NetworkManager::instance->SendGameCommand(command);
}

ScenarioNeighbour* GameLink::NewerScenario() {
    const NetworkManager* network = NetworkManager::instance;
    return network && network->neighbours.scenarios->NewProtocolRoom() ? network->neighbours.scenarios.get() : nullptr;
}

bool GameLink::IsOnSharedKernel() {
    const RoomManagement::RoomManagementState* room =
        NetworkManager::instance ? NetworkManager::instance->neighbours.management->Current() : nullptr;
    return room && room->SharedKernel;
}

bool GameLink::Blocks(MessageGameType command) {
    return NetworkManager::instance && NetworkManager::instance->neighbours.management->Blocks(command);
}

bool GameLink::Allows(const QString& action) {
    return NetworkManager::instance && NetworkManager::instance->neighbours.management->Allowed(action);
}

int GameLink::OwnSeat() {
    return NetworkManager::instance ? NetworkManager::instance->MyIdInRoom() : Seats::None;
}

bool GameLink::IsWatching() {
    return NetworkManager::instance && NetworkManager::instance->ViewGameMode;
}

bool GameLink::IsModerator() {
    const NetworkManager* network = NetworkManager::instance;
    const auto account = GameState::instance ? GameState::instance->CashUserData : nullptr;
    return network && account && network->phase != Phase::lobby &&
           std::ranges::any_of(network->gods, [&](const RoomUser& god) { return god.Username == account->Username; });
}

QString GameLink::DisplayNameAt(int seat) {
    const RoomUser* member = NetworkManager::instance ? NetworkManager::instance->MemberAt(seat) : nullptr;
    return member ? member->DisplayName : QString();
}

QString GameLink::RoleName(int roleId) {
    const NetworkManager& network = *NetworkManager::instance;
    return SelfRoleUi::TryName(network.neighbours.scenarios->NewProtocolRoom(), network.gameMode, roleId)
        .value_or(QString());
}

} // namespace Dravelin
