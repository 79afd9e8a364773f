#include "localserver/customization/ShopStock.h"

#include "account/ShopCatalogPolicy.h"

namespace Dravelin::Local {

namespace {

/// By group: the items below this number have art.
constexpr std::array<int, CustomizationGroup::Count> ItemCounts{60, 12, 8, 16, 6, 6, 5, 60};

/// Avatars are drawn in ten styles, by the last digit of their id.
constexpr int AvatarStyles = 10;
struct AvatarSet {
    const char* title;
    int style;
};
constexpr std::array AvatarSets{AvatarSet{"روسری‌ها", 3}, AvatarSet{"کلاه‌به‌سرها", 4},
                                AvatarSet{"گیسوبافته‌ها", 9}};

bool HasArt(int groupId, int itemId) {
    // Sticker packs are numbered from 1.
    const int first = groupId == CustomizationGroup::StickerPack ? 1 : 0;
    return ShopCatalogPolicy::IsPublic(groupId, itemId) && itemId >= first && itemId < ItemCounts[groupId];
}

int SeasonOf(int groupId, int itemId) {
    return groupId == CustomizationGroup::Avatar ? std::min(1 + itemId / 10, 3) : 1 + itemId % 3;
}

bool IsOnSale(int groupId, int itemId) {
    return HasArt(groupId, itemId) && !(groupId == CustomizationGroup::Hand && itemId == ItemCounts[groupId] - 1);
}

} // namespace

std::optional<int> PriceOf(int groupId, int itemId) {
    return IsOnSale(groupId, itemId) ? std::optional(10 * (1 + itemId % 5)) : std::nullopt;
}

QList<int> ItemsOf(int groupId, const ShelfFilter& filter) {
    const auto isMeant = [&](int item) {
        if (!HasArt(groupId, item))
            return false;
        if (filter.set)
            return groupId == CustomizationGroup::Avatar && item % AvatarStyles == AvatarSets[*filter.set - 1].style;
        return item % 2 == filter.gender.value_or(item % 2) &&
               SeasonOf(groupId, item) == filter.season.value_or(SeasonOf(groupId, item));
    };
    QList<int> items;
    for (int item = 0; ShopCatalogPolicy::IsSupportedGroup(groupId) && item < ItemCounts[groupId]; ++item) {
        if (isMeant(item))
            items.append(item);
    }
    return items;
}

QStringList SetTitles() {
    QStringList titles;
    for (const AvatarSet& set : AvatarSets)
        titles.append(QString::fromUtf8(set.title));
    return titles;
}

} // namespace Dravelin::Local
