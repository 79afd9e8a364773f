#pragma once

#include "protocol/AccessType.h"

#include <QString>

/// What is asked about the signed-in player, above all in a room. User names match in any letter case.
namespace Dravelin::RoomPlayer {

/// Empty before the first sign-in.
QString Username();
/// An `AccessType`.
int Access();
bool IsStaff();
bool Is(const QString& username);
/// Whether the room is the player's own.
bool IsCreator();
/// Holds one of the two moderator seats.
bool IsModerator();
/// Holds any other seat.
bool IsSeated();

} // namespace Dravelin::RoomPlayer
