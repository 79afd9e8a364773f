#include "account/ShopCatalog.h"

namespace Dravelin {

namespace {

void Require(bool holds, const char* argument) {
    if (!holds)
        throw std::out_of_range(argument);
}

QString Parameter(const char* name, std::optional<int> value) {
    return value ? QString("&%1=%2").arg(name).arg(*value) : QString();
}

} // namespace

ShopCatalogQuery::ShopCatalogQuery(int category, std::optional<int> gender, std::optional<int> season,
                                   std::optional<int> setId, ShopPriceSort sort)
    : m_category(category), m_gender(gender), m_season(season), m_setId(setId), m_sort(sort) {
    Require(ShopCatalogPolicy::IsSupportedGroup(category), "category");
    Require(!gender || (*gender >= -1 && *gender <= 1), "gender");
    Require(!season || *season >= -1, "season");
    Require(!setId || (*setId > 0 && !gender && !season), "setId");
    Require(sort >= ShopPriceSort::Default && sort <= ShopPriceSort::Descending, "sort");
}

QString ShopCatalogQuery::PagePath(int page) const {
    const QString items = m_setId ? QString("customization-sets/%1/items?groupId=%2").arg(*m_setId).arg(m_category)
                                  : QString("customization-catalog/items?category=%1").arg(m_category);
    return items + Parameter("gender", m_gender) + Parameter("season", m_season) + Parameter("page", page) +
           Parameter("count", PageSize) + (m_sort == ShopPriceSort::Default ? "" : Parameter("sort", int(m_sort)));
}

ShopCatalogMappingException::ShopCatalogMappingException(const ShopCatalogItem& item)
    : std::runtime_error("A catalog item does not match its artwork."), GroupId(item.GroupId), ItemId(item.ItemId),
      SourceIndex(item.LegacySource) {}

} // namespace Dravelin
