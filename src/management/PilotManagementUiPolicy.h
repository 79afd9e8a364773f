#pragma once

#include "protocol/management/RoomManagement.h"
#include "protocol/messages/MessageType.h"

/// In a classic game on the shared kernel, the room says which of the older commands a player may still give.
namespace Dravelin::RoomManagementClient::PilotManagementUiPolicy {

bool Blocks(MessageGameType type, const RoomManagement::RoomManagementGameState& game);

} // namespace Dravelin::RoomManagementClient::PilotManagementUiPolicy
