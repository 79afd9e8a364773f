#pragma once

#include <optional>

namespace Dravelin {

/// The rows in which seats stand. The sides are those of the screen, whatever the reading direction.
namespace SeatRow {
enum Id : int { Left, Bottom, Right, Top, Outside };
}

/// How many chairs stand on each side of the table. Seats are counted down the left side and on around the table.
struct ArrangmentPattern {
    static constexpr int LargestSpan = 50;

    int MaxRoomIdNumber = 0;
    int LeftCount = 0;
    int ButtomCount = 0;
    int RightCount = 0;
    int TopCount = 0;

    /// The arrangement for seats 0 to `span` - 1; none for an empty room.
    static std::optional<ArrangmentPattern> ForSpan(int span);

    int CountIn(SeatRow::Id row) const;
    int FirstSeatOf(SeatRow::Id row) const;
    /// The side of the table that a player's seat is on; the top for one that has no chair.
    SeatRow::Id RowOf(int seat) const;
};

} // namespace Dravelin
