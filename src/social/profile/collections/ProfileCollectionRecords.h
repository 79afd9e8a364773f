#pragma once

#include <QList>
#include <QString>

#include <optional>

namespace Dravelin::ProfileCollections {

enum class ProfileCollectionKind {
    /// What the player owns to wear, throw or play on.
    Ownership,
    Achievements,
    /// The cards won in public competitions.
    CompetitionAwards
};

/// One row of any collection. Not every kind fills every field.
struct ProfileCollectionItem {
    /// Falls from row to row, over all pages.
    qint64 Id = 0;
    /// A `CustomizationGroup`, or the index of a series of achievements.
    int Group = 0;
    /// The id of the item, the achievement or the card.
    int ItemId = 0;
    int Rank = 0;
    std::optional<int> ImageCode;
    bool Active = false;
    /// An achievement's code.
    QString Code;
    QString Title;
    /// As the server wrote it.
    QString Date;
    qint64 Diamonds = 0;

    bool operator==(const ProfileCollectionItem&) const = default;
};

struct ProfileCollectionPage {
    QList<ProfileCollectionItem> Items;
    /// What the next page is asked for with.
    std::optional<qint64> Next;
    bool HasMore = false;
};

} // namespace Dravelin::ProfileCollections
