#pragma once

#include "core/Record.h"
#include "social/profile/collections/ProfileCollectionRecords.h"

namespace Dravelin::ProfileCollections {

/// What a card shows of its row.
struct ProfileCollectionCard {
    QString id;
    /// The key of its picture; empty without one.
    QString key;
    QString title;
    QString detail;
    /// The player wears it.
    bool isActive = false;
    /// What the card's button does; empty for a card without one.
    QString action;
    /// The button would do something.
    bool isEligible = false;

    static ProfileCollectionCard Of(const ProfileCollectionItem& item, ProfileCollectionKind kind, bool isOwn);

    bool operator==(const ProfileCollectionCard&) const = default;
    RECORD(id, key, title, detail, isActive, action, isEligible)
};

/// The titles of the groups of items.
const QStringList& GroupTitles();

} // namespace Dravelin::ProfileCollections
