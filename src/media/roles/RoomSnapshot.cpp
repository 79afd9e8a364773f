#include "media/roles/RoomSnapshot.h"

#include "net/NetworkManager.h"
#include "settings/GameState.h"

namespace Dravelin {

std::optional<RoomSnapshot> RoomSnapshot::Take() {
    NetworkManager* network = NetworkManager::instance;
    GameState* game = GameState::instance;
    if (!network->roomConnection || !game->CashUserData)
        return std::nullopt;
    return RoomSnapshot{.network = network,
                        .game = game,
                        .link = network->roomConnection.get(),
                        .connectionEpoch = network->roomConnection->InteractionConnectionEpoch,
                        .accountId = game->CashUserData->ID,
                        .scenario = network->gameMode,
                        .isNewer = network->neighbours.scenarios->NewProtocolRoom(),
                        .phase = int(network->phase),
                        .seat = network->MyIdInRoom(),
                        .isWatching = network->ViewGameMode};
}

} // namespace Dravelin
