#pragma once

#include "core/Record.h"
#include "protocol/rooms/GameKinds.h"

namespace Dravelin::NewScenariosClient {

/// A list of seats. No seat lies above the highest, and the list is no longer than if each of them stood in it once.
class SeatsUpTo : public Detail::Rule {
public:
    constexpr explicit SeatsUpTo(int highest) : m_highest(highest) {}

    std::string_view ProblemBefore(const Json& json) const { return UpTo(size_t(m_highest) + 1).ProblemBefore(json); }
    std::string_view ProblemWith(const QList<int>& seats) const {
        return Each(Within(0, m_highest)).ProblemWith(seats);
    }

private:
    int m_highest;
};

inline constexpr int LastPlayer = Seats::PlayerCount - 1;
inline constexpr int LastModerator = Seats::FirstFurther - 1;
inline constexpr SeatsUpTo PlayerSeats(LastPlayer);
inline constexpr SeatsUpTo TableSeats(LastModerator);
inline constexpr Within PlayerSeat(0, LastPlayer);

} // namespace Dravelin::NewScenariosClient
