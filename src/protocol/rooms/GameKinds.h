#pragma once

namespace Dravelin {

/// The classic scenarios. Newer scenarios carry on from 8, so a room's scenario is kept as a plain int. A room of
/// scenario 8 may be either.
namespace GameMode {
enum Id : int { Takavar, Mozakere, Bazpors, PedarKhanande, Jack, Zudiac, Fact, Sherlook, Masson };
inline constexpr int FirstNewer = 8;
inline constexpr int LastNewer = 18;
inline constexpr int Zive = 18;

constexpr bool IsOlder(int id) {
    return id >= 0 && id < FirstNewer;
}
constexpr bool MayBeNewer(int id) {
    return id >= FirstNewer && id <= LastNewer;
}
constexpr bool IsKnown(int id) {
    return id >= 0 && id <= LastNewer;
}
} // namespace GameMode

enum class GameType : int { CustomRoom, MatchMaker };

enum class Phase : int { lobby, Game, Resault };

/// Ids in a room: players, two moderators, further seats, and from 100 the viewers, who have no card.
namespace Seats {
inline constexpr int None = -1;
inline constexpr int PlayerCount = 16;
inline constexpr int FirstModerator = 16;
inline constexpr int FirstFurther = 18;
inline constexpr int Count = 53;
inline constexpr int FirstViewer = 100;

constexpr bool IsPlayer(int id) {
    return id >= 0 && id < PlayerCount;
}
constexpr bool IsModerator(int id) {
    return id >= FirstModerator && id < FirstFurther;
}
constexpr bool IsSeat(int id) {
    return id >= 0 && id < Count;
}
constexpr bool IsViewer(int id) {
    return id >= FirstViewer;
}
} // namespace Seats

} // namespace Dravelin
