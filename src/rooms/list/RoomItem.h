#pragma once

#include "engine/scene/Component.h"
#include "protocol/rooms/RoomDetails.h"

namespace Dravelin {

/// One row of the room list.
class RoomItem : public Component {
    Q_OBJECT
    ELEMENT(txtRoomName)
    ELEMENT(txtCreatorName)
    ELEMENT(txtSenario)
    ELEMENT(txtUserCount)
    ELEMENT(imgPublic)
    ELEMENT(btnConnectToRoom)
    ELEMENT(btnDelete)
    ELEMENT(goPhase)
    ELEMENT(txtGameCount)
    ELEMENT(txtScore)
    ELEMENT(imgBlueTick)
    /// Marks a room of a competition.
    ELEMENT(imgAchivement)
    ELEMENT(imgSenario)
    SHOWN_VALUE(int, roomId, -1)
    SHOWN_VALUE(bool, isFull, false)

public:
    RoomDetails details;

    void BindUI(const RoomDetails& room);
    void BindScenarioImage(int scenarioIndex) { setValue(imgSenario, "scenario", scenarioIndex); }
    Q_INVOKABLE void Connect();
    Q_INVOKABLE void Delete();

private:
    bool MayDelete() const;
};

} // namespace Dravelin
