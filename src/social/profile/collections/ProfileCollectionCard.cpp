#include "social/profile/collections/ProfileCollectionCard.h"

#include "account/ShopCatalogPolicy.h"
#include "media/achievements/AchievementArtworkMap.h"
#include "media/achievements/PublicCardImageMap.h"
#include "social/profile/collections/ProfileCollectionsContext.h"

#include <QLocale>

namespace Dravelin::ProfileCollections {

namespace {

QString KeyOf(const ProfileCollectionItem& item, ProfileCollectionKind kind) {
    switch (kind) {
    case ProfileCollectionKind::Ownership: return ShopCatalogPolicy::Key(item.Group, item.ItemId);
    case ProfileCollectionKind::Achievements: {
        const auto* artwork = Achievements::AchievementArtworkMap::Own().Find(item.Code);
        return artwork ? artwork->Key : QString();
    }
    case ProfileCollectionKind::CompetitionAwards:
        return item.ImageCode ? PublicCardImageMap::Own().Find(*item.ImageCode) : QString();
    }
    return {};
}

QString DetailOf(const ProfileCollectionItem& item, ProfileCollectionKind kind) {
    if (kind == ProfileCollectionKind::Ownership) {
        return item.Group == CustomizationGroup::StickerPack      ? "مالک پک"
               : item.Group == CustomizationGroup::RoomBackground ? "خرید دائمی"
               : item.Active                                      ? "فعال"
                                                                  : "دریافت‌شده";
    }
    QString detail = item.Date.left(10).replace('-', '/');
    if (kind == ProfileCollectionKind::CompetitionAwards)
        detail = QString("رتبهٔ %1 · ").arg(item.Rank) + detail;
    if (item.Diamonds >= 1)
        detail += '\n' + QLocale(QLocale::English).toString(item.Diamonds) + " الماس";
    return detail;
}

} // namespace

const QStringList& GroupTitles() {
    static const QStringList titles{"آواتار", "قاب", "سنگ قبر", "ایموجی", "دست", "میکروفن", "استیکر", "اتاق VIP"};
    return titles;
}

ProfileCollectionCard ProfileCollectionCard::Of(const ProfileCollectionItem& item, ProfileCollectionKind kind,
                                                bool isOwn) {
    const bool isItem = kind == ProfileCollectionKind::Ownership;
    const bool hasButton = isOwn && ProfileCollectionsContext::SupportsActivation(item.Group, item.ItemId);
    const bool isEmoji = item.Group == CustomizationGroup::Emoji;
    return {.id = QString::number(item.Id),
            .key = KeyOf(item, kind),
            .title = isItem ? GroupTitles()[item.Group] + " · " + QString::number(item.ItemId) : item.Title,
            .detail = DetailOf(item, kind),
            .isActive = isItem && item.Active && !ShopCatalogPolicy::IsOwnershipOnly(item.Group),
            .action = !hasButton     ? ""
                      : !item.Active ? "فعال کردن"
                      : isEmoji      ? "غیرفعال کردن"
                                     : "فعال",
            .isEligible = hasButton && (!item.Active || isEmoji)};
}

} // namespace Dravelin::ProfileCollections
