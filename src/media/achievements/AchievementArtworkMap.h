#pragma once

#include "core/Record.h"

namespace Dravelin::Achievements {

struct AchievementArtwork {
    /// The achievement's code.
    QString Code;
    /// The delivered picture's key.
    QString Key;
    /// What the achievement is for, where the server does not say so.
    QString Description;
    RECORD(Code, Key, Description | OrDefault())
};

/// The pictures of the achievements, as artwork.json lists them.
struct AchievementArtworkMap {
    QList<AchievementArtwork> Entries;

    static const AchievementArtworkMap& Own();
    /// None for an unknown code.
    const AchievementArtwork* Find(const QString& code) const;
};

} // namespace Dravelin::Achievements
