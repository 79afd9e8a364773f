#pragma once

#include "engine/scene/Component.h"
#include "management/RoomManagementClientBridge.h"

namespace Dravelin {
class GamePlayManager;
}

namespace Dravelin::RoomManagementClient {

/// Lays the room's clock and rules over the board of a running game, after whatever the game itself has done in a
/// frame.
class ManagedBoard : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::RoomManagementClient::RoomManagementClientBridge, bridge)
    /// The clock has more left than one command takes off.
    SHOWN_VALUE(bool, canSubtractTime, false)
    /// The members of the voice group are heard by each other only.
    SHOWN_VALUE(bool, isVoiceGroupOn, false)

public:
    static constexpr int StepMs = 10'000;

protected:
    void OnCreated() override;
    void OnLateFrame() override;

private:
    void ShowClock(GamePlayManager& board);

    /// The room's rules have changed, or a command may have put something new on the board.
    bool m_isToRule = true;
};

} // namespace Dravelin::RoomManagementClient
