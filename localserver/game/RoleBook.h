#pragma once

#include "protocol/messages/MessageType.h"

#include <QList>

/// What the roles of the classic scenarios can do at the local table. Its rules are far simpler than a real server's:
/// every ability has its own token, but all of them come down to a few effects.
namespace Dravelin::Local::RoleBook {

enum class Team { City, Deraz, Alone };

enum class Effect {
    /// The target's own deeds of this night fail.
    Block,
    Rescue,
    /// Tells whether the target is of the deraz.
    Inquire,
    /// The target may shoot in its next turn.
    Arm,
    Revive,
    Shoot,
    /// Kills one who is not of the city; aimed at a citizen it costs the shooter's own life.
    ShootWithCare,
    /// Kills when the target's role is named.
    Guess,
};

struct Power {
    MessageGameType action;
    Effect effect;
    bool onceOnly = false;
};

inline constexpr int PlainCitizen = 0;
/// The shot of the whole deraz team, which one of them fires.
inline constexpr Power TeamShot{MessageGameType::FireDeraz, Effect::Shoot};

int SeatCountOf(int scenario);
/// One role a player, unshuffled. It fits any count of at least four.
QList<int> RolesFor(int scenario, int playerCount);
Team TeamOf(int scenario, int role);
QList<Power> PowersOf(int scenario, int role);
/// Whether the role survives the first shot of the night.
bool IsArmoured(int scenario, int role);
/// What the Winner command calls that team.
int WinnerId(int scenario, Team team);

} // namespace Dravelin::Local::RoleBook
