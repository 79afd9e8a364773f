#include "localserver/customization/CustomizationCalls.h"

#include "account/ShopCatalog.h"
#include "account/ShopCatalogPolicy.h"
#include "localserver/customization/ShopStock.h"
#include "localserver/https/Replies.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

namespace {

constexpr int MaxPageSize = 200;

enum class PurchaseCode { Accepted = 1, UnknownSender = -2, NotSold = -3, TooFewGems = -5 };

QDateTime SampleDay(int day) {
    return QDateTime(QDate(2025, 3, 21).addDays(9 * day), QTime(20, 15), Qt::UTC);
}

QList<OwnedItem> SampleItems(int owner) {
    QList<OwnedItem> items;
    for (int group = 0; group < CustomizationGroup::Count; ++group) {
        bool isWorn = !ShopCatalogPolicy::IsOwnershipOnly(group);
        for (const int item : ItemsOf(group, {})) {
            if ((item + owner) % 3 == 0)
                items.append({items.size() + 1, group, item, std::exchange(isWorn, false), SampleDay(item % 28)});
        }
    }
    return items;
}

Response WithSyncVersion(const Response& response, const Account& account) {
    return response.WithHeader("X-User-Sync-Version", QByteArray::number(account.profile.SyncVersion));
}

/// Anybody's items, newest first. Whoever has no account here, like the players that fill the lists, has made-up ones.
Response ListItems(AccountStore& accounts, const Request& request) {
    const int owner = request.Number("id").value_or(0);
    const Account* account = accounts.ById(owner);
    QList<OwnedItem> items = account ? account->items : SampleItems(owner);
    if (const std::optional<int> group = request.Number("groupId"))
        items.removeIf([&](const OwnedItem& item) { return item.groupId != group; });

    const int pageSize = std::clamp(request.Number("pageSize").value_or(MaxPageSize), 1, MaxPageSize);
    auto end = items.cend();
    if (const QString lastId = request.Value("lastId"); !lastId.isEmpty())
        end = std::ranges::lower_bound(std::as_const(items), lastId.toLongLong(), {}, &OwnedItem::id);
    const auto first = end - std::min<qsizetype>(pageSize, end - items.cbegin());
    const QList<OwnedItem> page(std::make_reverse_iterator(end), std::make_reverse_iterator(first));
    return Response::FromJson({{"targetUserId", owner},
                               {"items", ToJson(page)},
                               {"hasMore", page.size() == pageSize},
                               {"nextLastId", page.isEmpty() ? Json() : Json(page.last().id)}});
}

/// Pages count from 1.
template <class Row>
QList<Row> PageOf(const QList<Row>& rows, const Request& request) {
    const int count = std::clamp(request.Number("count").value_or(ShopCatalogQuery::PageSize), 1, MaxPageSize);
    const int page = std::clamp(request.Number("page").value_or(1), 1, ShopCatalogQuery::MaxPage);
    return rows.mid(qsizetype(page - 1) * count, count);
}

struct Change {
    int groupId = -1;
    int itemId = -1;
    bool isActive = false;
    RECORD(groupId, itemId, isActive)
};

Response SetActive(AccountStore& accounts, Account& account, const Request& request) {
    const std::optional<Change> change = ParseRecord<Change>(QString::fromUtf8(request.body));
    if (!change)
        return Response::Status(400);
    const bool success = account.SetActive(change->groupId, change->itemId, change->isActive);
    accounts.Save();
    Json answer{{"success", success}};
    answer.update(ToJson(*change));
    return WithSyncVersion(Response::FromJson(answer), account);
}

Response ChangeState(const Account& account, const Request& request) {
    return WithSyncVersion(Response::FromJson({{"userId", account.profile.ID},
                                               {"groupId", request.Number("groupId").value_or(-1)},
                                               {"itemId", request.Number("itemId").value_or(-1)},
                                               {"avatar", account.profile.Avatar},
                                               {"gem", account.profile.Gem}}),
                           account);
}

PurchaseCode BuyOrActivate(Account& account, int group, int item) {
    if (!account.Owns(group, item)) {
        const std::optional<int> price = PriceOf(group, item);
        if (!price)
            return PurchaseCode::NotSold;
        if (account.profile.Gem < *price)
            return PurchaseCode::TooFewGems;
        account.profile.Gem -= *price;
        account.Grant(group, item);
    }
    account.SetActive(group, item, true);
    return PurchaseCode::Accepted;
}

Response Purchase(AccountStore& accounts, const Request& request) {
    const auto answer = [](PurchaseCode code) { return Response::Text(QString::number(int(code))); };
    Account* account = accounts.Authenticate(request.Value("usernameSender"), request.Value("TokenUser"));
    if (!account)
        return answer(PurchaseCode::UnknownSender);
    const PurchaseCode code =
        BuyOrActivate(*account, request.Number("category").value_or(-1), request.Number("idItem").value_or(-1));
    accounts.Save();
    return WithSyncVersion(answer(code), *account);
}

/// One page of the items, in the order of their ids or of their prices.
Response Shelf(const Request& request, int group, const ShelfFilter& filter) {
    QList<int> items = ItemsOf(group, filter);
    const auto price = [group](int item) { return PriceOf(group, item).value_or(0); };
    const int sort = request.Number("sort").value_or(0);
    const int direction = sort == int(ShopPriceSort::Descending) ? -1 : sort == int(ShopPriceSort::Ascending);
    std::ranges::sort(items, {}, [&](int item) { return std::pair(direction * price(item), item); });
    Json rows = Json::array();
    for (const int item : PageOf(items, request)) {
        rows.push_back({{"price", price(item)},
                        {"Category", group},
                        {"source", PictureSource(group, item)},
                        {"isActive", PriceOf(group, item).has_value()},
                        {"isMultySelect", ShopCatalogPolicy::IsMultiSelect(group)},
                        {"idItem", item}});
    }
    return Response::FromJson(rows);
}

Response ListCatalogue(const Request& request) {
    return Shelf(request, request.Number("category").value_or(-1),
                 {.gender = request.Number("gender"), .season = request.Number("season")});
}

Response ListSet(const Request& request) {
    const int set = request.Number("id").value_or(0);
    if (set < 1 || set > SetTitles().size())
        return Response::Status(404);
    return Shelf(request, request.Number("groupId").value_or(-1), {.set = set});
}

Response ListSets(const Request& request) {
    QList<ShopSet> sets;
    for (const QString& title : SetTitles()) {
        const int id = int(sets.size()) + 1;
        sets.append({id, title, int(ItemsOf(CustomizationGroup::Avatar, {.set = id}).size())});
    }
    return Response::FromJson(ToJson(PageOf(sets, request)));
}

} // namespace

CustomizationCalls::CustomizationCalls(Services& services) {
    AccountStore& accounts = services.Accounts();
    services.Serve("GET", "user-customizations/users/{id}/items",
                   [&accounts](const Request& request) { return ListItems(accounts, request); });
    services.Serve("GET", "user-customizations/items/change-state", ChangeState);
    services.Serve("POST", "user-customizations/items/set-active", std::bind_front(SetActive, std::ref(accounts)));
    services.Serve("GET", "customization-catalog/items", ListCatalogue);
    services.Serve("GET", "customization-sets", ListSets);
    services.Serve("GET", "customization-sets/{id}/items", ListSet);
    Get(services.Https(), "UpdateCustomizationNew", std::bind_front(Purchase, std::ref(accounts)));
}

} // namespace Dravelin::Local
