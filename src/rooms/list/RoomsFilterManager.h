#pragma once

#include "rooms/common/ScenarioToggles.h"

Q_MOC_INCLUDE("rooms/list/RoomList.h")

namespace Dravelin {

class RoomList;

/// The filters of the room list. Their values live on the network manager, which resets them with the lobby link.
class RoomsFilterManager : public ScenarioToggles {
    Q_OBJECT
    REFERENCE(Dravelin::RoomList, list)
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
