#pragma once

#include "core/Record.h"

namespace Dravelin::Results {

/// One row of a `ResultRowView`: a player, a line of a score, a statistic or a past game.
struct ResultRow {
    /// Different for each row of a list.
    QString id;
    QString title;
    QString detail;
    QString value;
    QString rank;
    /// The key of a delivered picture.
    QString picture;
    /// Or a scenario, for its picture.
    int scenario = -1;
    bool isOwn = false;
    /// Something opens when it is tapped.
    bool opens = false;
    RECORD(id, title, detail, value, rank, picture, scenario, isOwn, opens)

    bool operator==(const ResultRow&) const = default;
};

} // namespace Dravelin::Results
