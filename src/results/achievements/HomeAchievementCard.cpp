#include "results/achievements/HomeAchievementCard.h"

#include "media/achievements/AchievementArtworkMap.h"

namespace Dravelin::Achievements {

namespace {

QString DetailsOf(const PersonalAchievement& item, const AchievementArtwork* art) {
    if (item.Claimed())
        return "دریافت شد";
    if (item.CanClaim)
        return "دریافت دستاورد";
    if (item.Progress >= item.Required)
        return "شرایط دریافت کامل نیست";
    if (!item.Description.trimmed().isEmpty())
        return item.Description;
    return art && !art->Description.isEmpty() ? art->Description
                                              : QString("پیشرفت: %1 / %2").arg(item.Progress).arg(item.Required);
}

} // namespace

HomeAchievementCard HomeAchievementCard::Of(const PersonalAchievement& item) {
    const AchievementArtwork* art = AchievementArtworkMap::Own().Find(item.Code);
    return {.id = item.Id,
            .title = item.Title,
            .details = DetailsOf(item, art),
            .diamonds = item.Diamonds(),
            .progress = std::min(1.0, double(item.Progress) / double(item.Required)),
            .canClaim = item.CanClaim,
            .isClaimed = item.Claimed(),
            .icon = art ? art->Key : QString()};
}

} // namespace Dravelin::Achievements
