#pragma once

#include "protocol/messages/MessageType.h"

#include <QString>

namespace Dravelin {
class ScenarioNeighbour;
}

/// What the board and its panels ask of the room they play in.
namespace Dravelin::GameLink {

/// The network manager runs and its room link is connected.
bool IsUp();
/// Sends an in-game command, or tells the player that the link is down.
bool SendOrTell(const QString& command);

/// Takes the player's gestures in a room of a newer scenario, which knows no classic commands. None in any other.
ScenarioNeighbour* NewerScenario();

/// The room's server plays the game by rules that all scenarios share.
bool IsOnSharedKernel();
/// The room's management keeps the player from giving that command.
bool Blocks(MessageGameType command);
/// The room's management lets the player do that RoomAction to the running game.
bool Allows(const QString& action);
/// -1 without a seat.
int OwnSeat();
bool IsWatching();
/// The local player is one of the room's moderators.
bool IsModerator();
/// Empty for a free seat.
QString DisplayNameAt(int seat);
/// In the running scenario; empty for an id that it does not have.
QString RoleName(int roleId);

} // namespace Dravelin::GameLink
