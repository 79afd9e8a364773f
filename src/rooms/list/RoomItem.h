#pragma once

#include "engine/scene/Component.h"
#include "protocol/rooms/RoomDetails.h"

Q_MOC_INCLUDE("rooms/list/RoomList.h")

namespace Dravelin {

class RoomList;

/// One row of the room list. It shows whichever room the list has at its place.
class RoomItem : public Component {
    Q_OBJECT
    Q_PROPERTY(int row MEMBER m_row WRITE SetRow)
    REFERENCE(Dravelin::RoomList, list)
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

protected:
    void OnCreated() override;

private:
    void SetRow(int row);
    void Fetch();
    bool MayDelete() const;

    int m_row = -1;
    bool m_isComplete = false;
};

} // namespace Dravelin
