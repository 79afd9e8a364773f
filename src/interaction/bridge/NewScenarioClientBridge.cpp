#include "interaction/bridge/NewScenarioClientBridge.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(NewScenarioClientBridge)

bool NewScenarioClientBridge::ConfigurableRoom() {
    return false;
}

bool NewScenarioClientBridge::CanEditRoomSettings() {
    return false;
}

void NewScenarioClientBridge::ShowRoomSettings() {}

void NewScenarioClientBridge::SendRoomSettings(const QString&) {}

int NewScenarioClientBridge::CreationCatalogGeneration() {
    return 0;
}

void NewScenarioClientBridge::RequestCreationDetails(int, bool) {}

bool NewScenarioClientBridge::IsCreationDetailsPending(int) {
    return false;
}

CreationDefinition NewScenarioClientBridge::TryGetCreationDefinition(int) {
    return {};
}

void NewScenarioClientBridge::RequestResultPage(int) {}

void NewScenarioClientBridge::ShowError(const QString&) {}

} // namespace Dravelin::NewScenariosClient
