#include "guide/list/RoomGuide.h"

#include "net/NetworkManager.h"
#include "scenarios/catalog/ScenarioCatalogState.h"

namespace Dravelin::Guide {

using NewScenariosClient::ScenarioCatalogState;

QML_COMPONENT(RoomGuide)

void RoomGuide::OnCreated() {
    const RoomEvents* room = NetworkManager::instance->roomEvents;
    connect(room, &RoomEvents::lobbyEntered, this, &RoomGuide::Update);
    connect(room, &RoomEvents::scenarioChanged, this, &RoomGuide::Update);
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this, &RoomGuide::Update);
    Update();
}

// The guide's number 8 is the newer scenario. The classic one of that number has none.
void RoomGuide::Update() {
    const int scenario = NetworkManager::instance->gameMode;
    Publish(hasGuide, GameMode::IsOlder(scenario) || ScenarioCatalogState::Combined().IsNewScenario(scenario));
}

} // namespace Dravelin::Guide
