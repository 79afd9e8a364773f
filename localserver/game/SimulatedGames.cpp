#include "localserver/game/SimulatedGames.h"

#include "localserver/game/SimulatedGame.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/service/Services.h"
#include "protocol/rooms/GameKinds.h"

namespace Dravelin::Local {

SimulatedGames::SimulatedGames(Services& services) {
    for (int scenario = GameMode::Takavar; scenario <= GameMode::Masson; ++scenario) {
        services.Get<GameServers>().scenarios[scenario] = {
            RoleBook::SeatCountOf(scenario), [this](Room& room) { return SimulatedGame::Make(room, *this); }};
    }
}

} // namespace Dravelin::Local
