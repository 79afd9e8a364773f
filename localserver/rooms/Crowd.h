#pragma once

#include "core/Time.h"
#include "protocol/rooms/RoomUser.h"

#include <QRandomGenerator>

namespace Dravelin::Local {

class Room;

/// A made-up member without a seat. The same number always gives the same one, under a name no account can have.
RoomUser SimulatedMember(int number);
/// Whether such a member is a woman.
bool IsWoman(const RoomUser& simulated);

/// The simulated members of a room's lobby, which owns the crowd. They come, chat, react and go, and leave seats free
/// for people. In a room that no person owns they start the game once one has sat down and the table has filled.
class Crowd {
public:
    explicit Crowd(Room& room);

private:
    void Wait();
    void Act();
    void Talk(int seat);
    bool Chance(double probability) { return m_random.generateDouble() < probability; }

    Room& m_room;
    QRandomGenerator m_random;
    Timer m_next;
};

} // namespace Dravelin::Local
