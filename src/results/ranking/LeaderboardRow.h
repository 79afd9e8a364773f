#pragma once

#include "core/Record.h"
#include "results/ranking/Boards.h"

namespace Dravelin::Ranking {

/// What a row shows of its entry.
struct LeaderboardRow {
    QString identity;
    qint64 rank = 0;
    /// Shown as rich text.
    QString name;
    QString score;
    QString games;
    /// The key of its picture; empty without one.
    QString artwork;
    /// 0 for a clan, which has no profile to open.
    int userId = 0;

    static LeaderboardRow Of(const BoardEntry& entry, const BoardSelection& selection);

    RECORD(identity, rank, name, score, games, artwork, userId)
};

} // namespace Dravelin::Ranking
