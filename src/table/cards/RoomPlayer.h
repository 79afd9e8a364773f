#pragma once

#include <QString>

/// What the room screens ask about the signed-in player. User names match in any letter case.
namespace Dravelin::RoomPlayer {

/// Empty when nobody is signed in.
QString Username();
int AccessType();
bool Is(const QString& username);
bool IsCreator();
/// Holds one of the two moderator seats.
bool IsModerator();
/// Holds any other seat.
bool IsSeated();

} // namespace Dravelin::RoomPlayer
