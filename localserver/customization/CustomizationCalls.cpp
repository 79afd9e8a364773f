#include "localserver/customization/CustomizationCalls.h"

#include "localserver/customization/ShopStock.h"
#include "localserver/https/BackendClock.h"
#include "localserver/service/Services.h"

namespace Dravelin::Local {

namespace {

constexpr int MaxPageSize = 200;

enum class PurchaseCode { Accepted = 1, UnknownSender = -2, NotSold = -3, TooFewGems = -5 };

Response WithSyncVersion(const Response& response, const Account& account) {
    return response.WithHeader("X-User-Sync-Version", QByteArray::number(account.profile.SyncVersion));
}

Response ListItems(const Account& account, const Request& request) {
    if (request.Number("id") != account.profile.ID)
        return Response::Status(403);
    const int pageSize = std::clamp(request.Number("pageSize").value_or(MaxPageSize), 1, MaxPageSize);
    const QList<OwnedItem>& items = account.items;
    auto end = items.end();
    if (const QString lastId = request.Value("lastId"); !lastId.isEmpty())
        end = std::ranges::lower_bound(items, lastId.toLongLong(), {}, &OwnedItem::id);

    const auto first = end - std::min<qsizetype>(pageSize, end - items.begin());
    const QList<OwnedItem> page(std::make_reverse_iterator(end), std::make_reverse_iterator(first));
    const bool hasMore = first != items.begin();
    return Response::FromJson({{"targetUserId", account.profile.ID},
                               {"items", ToJson(page)},
                               {"hasMore", hasMore},
                               {"nextLastId", hasMore ? Json(first->id) : Json()}});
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

} // namespace

CustomizationCalls::CustomizationCalls(Services& services) {
    HttpServer& server = services.Https();
    AccountStore& accounts = services.Accounts();
    const auto forUser = [&accounts](std::function<Response(Account&, const Request&)> handler) {
        return WithTimeToken([&accounts, handler](const Request& request) {
            Account* account = accounts.ByToken(request.Header("TokenUser"));
            return account ? handler(*account, request) : Response::Status(401);
        });
    };
    server.Route("GET", "user-customizations/users/{id}/items", forUser(ListItems));
    server.Route("GET", "user-customizations/items/change-state", forUser(ChangeState));
    server.Route("POST", "user-customizations/items/set-active",
                 forUser(std::bind_front(SetActive, std::ref(accounts))));
    server.Route("GET", "services/UpdateCustomizationNew",
                 WithTimeToken(std::bind_front(Purchase, std::ref(accounts))));
}

} // namespace Dravelin::Local
