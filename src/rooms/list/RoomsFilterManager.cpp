#include "rooms/list/RoomsFilterManager.h"

#include "net/NetworkManager.h"
#include "rooms/list/RoomList.h"

namespace Dravelin {

QML_COMPONENT(RoomsFilterManager)

void RoomsFilterManager::OnCreated() {
    connect(NetworkManager::instance->lobbyEvents, &LobbyEvents::StateChanged, this, &RoomsFilterManager::ShowFilters);
}

void RoomsFilterManager::ShowFilters() {
    const NetworkManager& network = *NetworkManager::instance;
    CheckScenarios(network.filterRoomBySenarioIndexs);
    setText(txtName, network.filterRoomByNameRoom);
    Publish(hidesScenarios, CheckedScenarios().size() < GameMode::FirstNewer);
}

void RoomsFilterManager::OnFilterSenarioChanged() {
    NetworkManager::instance->filterRoomBySenarioIndexs = CheckedScenarios();
    ShowFilters();
    list->DrawRooms();
}

void RoomsFilterManager::OnFilterNameChanged() {
    NetworkManager::instance->filterRoomByNameRoom = textOf(txtName);
    list->DrawRooms();
}

} // namespace Dravelin
