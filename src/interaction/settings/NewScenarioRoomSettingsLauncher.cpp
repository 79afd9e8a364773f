#include "interaction/settings/NewScenarioRoomSettingsLauncher.h"

#include "interaction/bridge/NewScenarioClientBridge.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(NewScenarioRoomSettingsLauncher)

void NewScenarioRoomSettingsLauncher::Open() {
    NewScenarioClientBridge::ShowRoomSettings();
}

void NewScenarioRoomSettingsLauncher::OnFrame() {
    Publish(showing, NewScenarioClientBridge::CanEditRoomSettings());
}

} // namespace Dravelin::NewScenariosClient
