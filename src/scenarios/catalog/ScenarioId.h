#pragma once

#include "protocol/rooms/GameKinds.h"

namespace Dravelin::NewScenariosClient::ScenarioId {

/// The newer scenarios, by their keys in the catalogue.
enum Id : int {
    Hanibal = GameMode::FirstNewer,
    Motekhases,
    Kapo,
    Jarah,
    Dentist,
    Darbar,
    Faramason,
    Namayande,
    Shahname,
    Elclasico,
    Zive,
};
static_assert(Zive == GameMode::LastNewer);

} // namespace Dravelin::NewScenariosClient::ScenarioId
