#include "game/board/GameLink.h"

#include "media/roles/SelfRoleUi.h"
#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "protocol/management/RoomManagement.h"

namespace Dravelin {

bool GameLink::IsUp() {
    return NetworkManager::instance->IsRoomLinkUp();
}

bool GameLink::SendOrTell(const QString& command) {
    return NetworkManager::instance->SendGameCommand(command);
}

ScenarioNeighbour* GameLink::NewerScenario() {
    ScenarioNeighbour* scenarios = NetworkManager::instance->neighbours.scenarios.get();
    return scenarios->NewProtocolRoom() ? scenarios : nullptr;
}

bool GameLink::IsOnSharedKernel() {
    const RoomManagement::RoomManagementState* room = NetworkManager::instance->neighbours.management->Current();
    return room && room->SharedKernel;
}

bool GameLink::Blocks(MessageGameType command) {
    return NetworkManager::instance->neighbours.management->Blocks(command);
}

bool GameLink::Allows(const QString& action) {
    return NetworkManager::instance->neighbours.management->Allowed(action);
}

int GameLink::OwnSeat() {
    return NetworkManager::instance->MyIdInRoom();
}

bool GameLink::IsWatching() {
    return NetworkManager::instance->ViewGameMode;
}

bool GameLink::IsModerator() {
    return NetworkManager::instance->phase != Phase::lobby && RoomPlayer::IsModerator();
}

QString GameLink::DisplayNameAt(int seat) {
    const RoomUser* member = NetworkManager::instance->MemberAt(seat);
    return member ? member->DisplayName : QString();
}

QString GameLink::RoleName(int roleId) {
    const NetworkManager& network = *NetworkManager::instance;
    return SelfRoleUi::TryName(network.neighbours.scenarios->NewProtocolRoom(), network.gameMode, roleId)
        .value_or(QString());
}

} // namespace Dravelin
