#include "guide/list/RoomGuide.h"

#include "rooms/lobby/CustomRoomManager.h"
#include "scenarios/catalog/ScenarioCatalogState.h"

namespace Dravelin::Guide {

using NewScenariosClient::ScenarioCatalogState;

QML_COMPONENT(RoomGuide)

void RoomGuide::OnCreated() {
    connect(CustomRoomManager::instance, &Component::published, this, &RoomGuide::Update);
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this, &RoomGuide::Update);
    Update();
}

// The guide's number 8 is the newer scenario. The classic one of that number has none.
void RoomGuide::Update() {
    const int scenario = CustomRoomManager::instance->senario;
    Publish(hasGuide, GameMode::IsOlder(scenario) || ScenarioCatalogState::Combined().IsNewScenario(scenario));
}

} // namespace Dravelin::Guide
