#include "table/layout/ArrangmentPattern.h"

#include "protocol/rooms/GameKinds.h"

#include <algorithm>
#include <array>

namespace Dravelin {

namespace {
// The ends of the table take two chairs or none, which leaves their middles to the moderators.
constexpr std::array<ArrangmentPattern, Seats::PlayerCount> pattern{{
    {1, 1, 0, 0, 0},
    {2, 1, 0, 1, 0},
    {3, 2, 0, 1, 0},
    {4, 2, 0, 2, 0},
    {5, 3, 0, 2, 0},
    {6, 3, 0, 3, 0},
    {7, 3, 2, 2, 0},
    {8, 2, 2, 2, 2},
    {9, 3, 2, 2, 2},
    {10, 3, 2, 3, 2},
    {11, 4, 2, 3, 2},
    {12, 4, 2, 4, 2},
    {13, 5, 2, 4, 2},
    {14, 5, 2, 5, 2},
    {15, 6, 2, 5, 2},
    {16, 6, 2, 6, 2},
}};
constexpr ArrangmentPattern patternGroup{ArrangmentPattern::LargestSpan, 6, 2, 6, 2};
} // namespace

std::optional<ArrangmentPattern> ArrangmentPattern::ForSpan(int span) {
    if (span <= 0)
        return std::nullopt;
    ArrangmentPattern found = span <= Seats::PlayerCount ? pattern[span - 1] : patternGroup;
    found.MaxRoomIdNumber = span;
    return found;
}

int ArrangmentPattern::CountIn(SeatRow::Id row) const {
    const int outside = std::max(0, MaxRoomIdNumber - Seats::FirstFurther);
    return std::array{LeftCount, ButtomCount, RightCount, TopCount, outside}[row];
}

int ArrangmentPattern::FirstSeatOf(SeatRow::Id row) const {
    const int right = LeftCount + ButtomCount;
    return std::array{0, LeftCount, right, right + RightCount, Seats::FirstFurther}[row];
}

SeatRow::Id ArrangmentPattern::RowOf(int seat) const {
    for (const SeatRow::Id row : {SeatRow::Left, SeatRow::Bottom, SeatRow::Right})
        if (seat < FirstSeatOf(row) + CountIn(row))
            return row;
    return SeatRow::Top;
}

} // namespace Dravelin
