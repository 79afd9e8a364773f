#include "rooms/list/RoomsFilterManager.h"

#include "net/NetworkManager.h"
#include "rooms/common/NewScenarioLobbyExtensions.h"
#include "rooms/list/RoomList.h"
#include "scenarios/catalog/ScenarioCatalogState.h"

namespace Dravelin {

using NewScenariosClient::ScenarioCatalogState;

QML_COMPONENT(RoomsFilterManager)

void RoomsFilterManager::OnCreated() {
    connect(NetworkManager::instance->lobbyEvents, &LobbyEvents::stateChanged, this, &RoomsFilterManager::ShowFilters);
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this, &RoomsFilterManager::ShowFilters);
}

void RoomsFilterManager::ShowFilters() {
    const NetworkManager& network = *NetworkManager::instance;
    newScenarios->SetSelection(network.filterRoomBySenarioIndexs);
    setText(txtName, network.filterRoomByNameRoom);
    Publish(hidesScenarios, !newScenarios->HasAll());
}

void RoomsFilterManager::OnFilterSenarioChanged() {
    NetworkManager::instance->filterRoomBySenarioIndexs = newScenarios->Selected();
    ShowFilters();
    list->DrawRooms();
}

void RoomsFilterManager::OnFilterNameChanged() {
    NetworkManager::instance->filterRoomByNameRoom = textOf(txtName);
    list->DrawRooms();
}

} // namespace Dravelin
