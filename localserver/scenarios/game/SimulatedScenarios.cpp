#include "localserver/scenarios/game/SimulatedScenarios.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/scenarios/game/SimulatedScenario.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

SimulatedScenarios::SimulatedScenarios(Services& services) {
    auto& rigging = services.Get<SimulatedGames>();
    for (int scenario = GameMode::FirstNewer; scenario <= GameMode::LastNewer; ++scenario) {
        services.Get<GameServers>().scenarios[scenario] = {
            .seats = ScenarioBook::Of(scenario).PlayerCounts.last(),
            .makeGame = [&rigging](Room& room) { return SimulatedScenario::Make(room, rigging); },
            .isNewer = true};
    }
}

} // namespace Dravelin::Local
