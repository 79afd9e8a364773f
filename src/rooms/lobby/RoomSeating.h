#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Carries what the room link tells to the tables, the cards and the room's tools. During a game the players' cards
/// are the board's; the moderators' and the further seats are still kept here. It lives as long as the main scene.
class RoomSeating : public Component {
    Q_OBJECT

protected:
    void OnCreated() override;

private:
    void ConnectCards();
    void ConnectTools();
};

} // namespace Dravelin
