#pragma once

#include "engine/scene/Component.h"

namespace Dravelin::Guide {

/// Says whether there is a guide to the scenario of the room whose lobby is open.
class RoomGuide : public Component {
    Q_OBJECT
    SHOWN_VALUE(bool, hasGuide, false)

protected:
    void OnCreated() override;

private:
    void Update();
};

} // namespace Dravelin::Guide
