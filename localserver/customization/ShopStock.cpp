#include "localserver/customization/ShopStock.h"

#include "account/ShopCatalogPolicy.h"

namespace Dravelin::Local {

namespace {

/// By group: the items from 0 up to this number have art.
constexpr std::array<int, CustomizationGroup::Count> ItemCounts{60, 12, 8, 16, 6, 6, 0, 60};

} // namespace

std::optional<int> PriceOf(int groupId, int itemId) {
    if (!ShopCatalogPolicy::IsPublic(groupId, itemId) || itemId >= ItemCounts[groupId])
        return std::nullopt;
    return 10 * (1 + itemId % 5);
}

} // namespace Dravelin::Local
