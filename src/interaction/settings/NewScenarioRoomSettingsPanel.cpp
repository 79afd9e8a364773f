#include "interaction/settings/NewScenarioRoomSettingsPanel.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(NewScenarioRoomSettingsPanel)

void NewScenarioRoomSettingsPanel::SetDescriptor(const InteractionScenarioCatalogEntry&) {}

bool NewScenarioRoomSettingsPanel::ApplySnapshot(const QString&) {
    return false;
}

void NewScenarioRoomSettingsPanel::Show() {}

void NewScenarioRoomSettingsPanel::Hide() {}

void NewScenarioRoomSettingsPanel::NotifyRejected() {}

void NewScenarioRoomSettingsPanel::Clear() {}

} // namespace Dravelin::NewScenariosClient
