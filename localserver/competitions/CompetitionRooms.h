#pragma once

#include "localserver/rooms/Room.h"
#include "protocol/rooms/LobbyWire.h"

/// How a competition gets its room.
namespace Dravelin::Local::CompetitionRooms {

/// The code of why the account cannot have that room now; empty when it can. A competition has no base cost, so it
/// takes no background or chair that would have one.
QString Obstacle(GameServers& servers, const Account& creator, const LobbyDefinition& wanted);
/// The same with the password, which comes only with the creation itself.
QString Obstacle(GameServers& servers, const Account& creator, const LobbyDefinition& wanted, const QString& password);
Room& Open(GameServers& servers, const Account& creator, const LobbyDefinition& wanted, const QString& password,
           const QString& kind);

} // namespace Dravelin::Local::CompetitionRooms
