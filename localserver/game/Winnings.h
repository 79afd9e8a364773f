#pragma once

#include "localserver/game/Cast.h"

namespace Dravelin::Local {

class Room;

/// Credits the people's accounts with the outcome of a game, and returns what every player has won.
QList<Award> PayOut(Room& room, Cast& cast, RoleBook::Team winner);

} // namespace Dravelin::Local
