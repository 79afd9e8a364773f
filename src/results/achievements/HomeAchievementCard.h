#pragma once

#include "protocol/records/PersonalAchievements.h"

namespace Dravelin::Achievements {

/// An achievement as its card shows it.
struct HomeAchievementCard {
    int id = 0;
    QString title;
    /// What to do for it, or what has become of it.
    QString details;
    int diamonds = 0;
    /// From 0 to 1.
    double progress = 0;
    bool canClaim = false;
    bool isClaimed = false;
    /// The key of its picture; empty when there is none.
    QString icon;

    static HomeAchievementCard Of(const PersonalAchievement& item);

    bool operator==(const HomeAchievementCard&) const = default;
    RECORD(id, title, details, diamonds, progress, canClaim, isClaimed, icon)
};

} // namespace Dravelin::Achievements
