#pragma once

#include "account/ShopCatalogPolicy.h"
#include "core/Record.h"

namespace Dravelin {

enum class ShopPriceSort { Default = 0, Ascending = 1, Descending = 2 };

/// Which items of the shop are asked for.
class ShopCatalogQuery {
public:
    static constexpr int PageSize = 32;
    static constexpr int MaxPage = 10'000;

    /// A set excludes gender and season. Throws std::out_of_range for what the shop does not know.
    explicit ShopCatalogQuery(int category, std::optional<int> gender = {}, std::optional<int> season = {},
                              std::optional<int> setId = {}, ShopPriceSort sort = ShopPriceSort::Default);

    int Category() const { return m_category; }
    QString PagePath(int page) const;

private:
    int m_category;
    std::optional<int> m_gender;
    std::optional<int> m_season;
    std::optional<int> m_setId;
    ShopPriceSort m_sort;
};

struct ShopCatalogItem {
    int GroupId = 0;
    int ItemId = 0;
    /// In gems.
    int Price = 0;
    /// An index into the asset manifest's table of legacy sources.
    int LegacySource = 0;
    bool IsCatalogActive = false;

    QString Key() const { return ShopCatalogPolicy::Key(GroupId, ItemId); }
    bool IsMultiSelect() const { return ShopCatalogPolicy::IsMultiSelect(GroupId); }
    bool IsOwnershipOnly() const { return ShopCatalogPolicy::IsOwnershipOnly(GroupId); }
    bool CanBuy() const { return IsCatalogActive && ShopCatalogPolicy::IsPublic(GroupId, ItemId); }
};

struct ShopSet {
    int Id = 0;
    QString Title;
    int ItemCount = 0;

    static void Fields(auto& self, auto&& field) {
        field("id", self.Id | AtLeast(1));
        field("title", self.Title | OrDefault());
        field("itemCount", self.ItemCount | AtLeast(0));
    }
};

struct FilteredShopPage {
    /// In the server's order, without those that the shop never sells.
    QList<ShopCatalogItem> Items;
    /// How many rows the server sent; fewer than a page's size mark the last page.
    int RawCount = 0;
};

/// The shop and the asset manifest disagree about an item's picture.
struct ShopCatalogMappingException : std::runtime_error {
    explicit ShopCatalogMappingException(const ShopCatalogItem& item);

    int GroupId;
    int ItemId;
    int SourceIndex;
};

} // namespace Dravelin
