#pragma once

#include "engine/scene/Component.h"

Q_MOC_INCLUDE("rooms/common/NewScenarioLobbyExtensions.h")
Q_MOC_INCLUDE("rooms/list/RoomList.h")

namespace Dravelin {

namespace NewScenariosClient {
class NewScenarioLobbyExtensions;
}
class RoomList;

/// The filters of the room list. Their values live on the network manager, which resets them with the lobby link.
class RoomsFilterManager : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::RoomList, list)
    REFERENCE(Dravelin::NewScenariosClient::NewScenarioLobbyExtensions, newScenarios)
    ELEMENT(txtName)
    SHOWN_VALUE(bool, hidesScenarios, false)

public:
    Q_INVOKABLE void OnFilterSenarioChanged();
    Q_INVOKABLE void OnFilterNameChanged();

protected:
    void OnCreated() override;
    void OnShown() override { ShowFilters(); }

private:
    void ShowFilters();
};

} // namespace Dravelin
