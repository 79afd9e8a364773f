/*
 * Makes a leaderboard row from a board entry, choosing its texts by whether the entry is a clan
 * and whether the board ranks by rating.
 */
#include "results/ranking/LeaderboardRow.h"

namespace Dravelin::Ranking {

LeaderboardRow LeaderboardRow::Of(const BoardEntry& entry, const BoardSelection& selection) {
    const bool isClan = entry.EntityType == BoardEntry::Clan;
    // On a rated board 4.5 is written as 4.50, and the games column counts ratings instead.
    const bool isRated = selection.ShowsSatisfaction();
    return {.identity = entry.Identity(),
            .rank = entry.Rank,
            .name = isClan ? "کلن: " + entry.Name : entry.Name,
            .score = isRated ? QString::number(entry.RatingAverage, 'f', 2) : QString::number(entry.Score),
            .games = QString::number(isRated ? entry.RatingCount : entry.Games),
            .artwork = entry.ArtworkKey(),
            .userId = isClan ? 0 : entry.EntityId};
}

} // namespace Dravelin::Ranking
