#include "talk/older/ZVoip.h"

#include "net/NetworkManager.h"
#include "settings/GameState.h"

namespace Dravelin {

QML_COMPONENT(ZVoip)

bool ZVoip::IsNightTalkKeptOut() const {
    const NetworkManager& network = *NetworkManager::instance;
    return isNight && GameState::instance->StreamMode && network.phase == Phase::Game &&
           network.MyIdInRoom() >= Seats::FirstModerator;
}

} // namespace Dravelin
