#include "shop/CustomizationShopCard.h"

#include "account/Appearance.h"
#include "account/ShopCatalogPolicy.h"

namespace Dravelin::Shop {

CustomizationShopCard CustomizationShopCard::Of(const ShopCatalogItem& item, bool isOwned, bool isActive) {
    const bool isAssigned = item.GroupId == CustomizationGroup::Avatar &&
                            SelfProfileAppearanceResolver::IsManuallyAssignedAvatar(item.ItemId);
    const bool canWear = isOwned && !item.IsOwnershipOnly() && (!isActive || item.IsMultiSelect());
    return {.key = item.Key(),
            .group = item.GroupId,
            .item = item.ItemId,
            .price = item.Price,
            .isForSale = item.CanBuy(),
            .isOwned = isOwned,
            .isActive = isActive || (isOwned && item.IsOwnershipOnly()),
            .canTap = !isAssigned && (canWear || (!isOwned && item.CanBuy()))};
}

} // namespace Dravelin::Shop
