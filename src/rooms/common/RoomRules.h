#pragma once

#include <QString>

/// What the pages around the room list all ask.
namespace Dravelin::RoomRules {

/// How far the review of a reserved name has come. Any other value means that it is still going on.
enum NameState { NameRejected = -1, NameApproved = 1 };

/// Whether the account has played long enough to have rooms; if not, tells the player.
bool CheckPlayTime();
/// A notice during which no tap is taken.
void Refuse(const QString& notice);
/// The catalogue's name of a newer scenario, or that of one of the eight classic ones. One that has neither is called
/// `otherwise`, or by its number.
QString ScenarioName(int id, const QString& otherwise = {});

} // namespace Dravelin::RoomRules
