#pragma once

#include "engine/scene/Component.h"

namespace Dravelin::NewScenariosClient {

/// Says whether the room lobby has a button for the room's settings, and answers it.
class NewScenarioRoomSettingsLauncher : public Component {
    Q_OBJECT
    SHOWN_VALUE(bool, showing, false)

public:
    Q_INVOKABLE void Open();

protected:
    void OnFrame() override;
    void OnHidden() override { Publish(showing, false); }
};

} // namespace Dravelin::NewScenariosClient
