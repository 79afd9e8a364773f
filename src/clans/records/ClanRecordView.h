#pragma once

#include "protocol/records/ClanFeatures.h"

namespace Dravelin::Clans {

/// One of a clan's records as its card or line shows it.
struct ClanRecordView {
    QString key;
    /// An achievement's id.
    qint64 id = 0;
    /// Whose profile a press opens, or 0.
    int userId = 0;
    /// Styled where it names the user, otherwise plain.
    QString heading;
    /// Plain on a card, styled in a line.
    QString detail;
    /// The picture's key; empty when there is none.
    QString artwork;

    // Of an achievement.
    /// Grouped; empty when there are none to get.
    QString diamonds;
    double progress = 0;
    bool isClaimed = false;
    bool canClaim = false;

    /// A special user's: whether that is for a time, for good or over.
    int state = 0;

    /// Throws a JsonError when the row lacks what its section shows.
    static ClanRecordView Of(const ClanRow& row, ClanSection section);

    bool operator==(const ClanRecordView&) const = default;
    RECORD(key, id, userId, heading, detail, artwork, diamonds, progress, isClaimed, canClaim, state)
};

/// What the statistics say, one number a line.
QList<ClanRecordView> OverviewRows(const ClanStats& stats);

/// Whether the records of the section are shown as cards with pictures.
constexpr bool HasCards(ClanSection section) {
    return section == ClanSection::Achievements || section == ClanSection::Received ||
           section == ClanSection::Assignments;
}

} // namespace Dravelin::Clans
