#pragma once

#include "account/ShopCatalog.h"
#include "core/Record.h"

namespace Dravelin::Shop {

/// One item on a page of the shop, as its card shows it.
struct CustomizationShopCard {
    QString key;
    int group = 0;
    int item = 0;
    int price = 0;
    bool isForSale = false;
    bool isOwned = false;
    bool isActive = false;
    /// Something would come of a tap.
    bool canTap = false;

    static CustomizationShopCard Of(const ShopCatalogItem& item, bool isOwned, bool isActive);

    bool operator==(const CustomizationShopCard&) const = default;
    RECORD(key, group, item, price, isForSale, isOwned, isActive, canTap)
};

} // namespace Dravelin::Shop
