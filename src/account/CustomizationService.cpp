/*
 * Makes the backend calls for one session's items: it loads them page by page, buys one, switches
 * one on or off, and reads the gems and avatar after a change. Readings run until the session
 * ends, while changes take the caller's token. Readers passed to the backend turn each answer into
 * a record and throw when it contradicts the request or refuses it. The calls share no state
 * beyond the backend and the session.
 */
#include "account/CustomizationService.h"

#include "api/LoginRequestPaths.h"
#include "core/Contract.h"

namespace Dravelin {

namespace {

struct ItemRow {
    qint64 id = 0;
    int groupId = 0;
    int itemId = 0;
    bool isActive = false;
    RECORD(id, groupId, itemId, isActive)
};

struct ItemsPage {
    int targetUserId = 0;
    QList<ItemRow> items;
    bool hasMore = false;
    std::optional<qint64> nextLastId;
    RECORD(targetUserId, items | Descending(&ItemRow::id), hasMore, nextLastId)

    std::string_view Contradiction() const {
        // With more to come, the cursor must be the id of the last row: rows 90, 70 and 40 need a
        // `nextLastId` of 40. An empty page that claims to have more is therefore a contradiction,
        // and without `hasMore` the cursor is not looked at.
        const bool leadsOn = !items.isEmpty() && nextLastId == items.last().id;
        return hasMore && !leadsOn ? "does not lead to its next page" : "";
    }
};

struct ActivationReceipt {
    bool success = false;
    std::optional<int> groupId;
    std::optional<int> itemId;
    std::optional<bool> isActive;
    RECORD(success, groupId, itemId, isActive)
};

struct ChangeState {
    int userId = 0;
    int groupId = 0;
    int itemId = 0;
    int avatar = 0;
    int gem = 0;
    RECORD(userId, groupId, itemId, avatar, gem)
};

} // namespace

ApiError SessionChangedError() {
    return {ApiErrorKind::SessionChanged, "The authenticated session changed."};
}

CustomizationService::CustomizationService(const UserBackend& backend, SessionPtr session)
    : m_backend(backend), m_session(std::move(session)) {}

Task<ApiResult<std::shared_ptr<OwnedItems>>> CustomizationService::LoadOwnedItemsAsync() const {
    const int user = m_session->UserId;
    const QString firstPath = QString("user-customizations/users/%1/items?pageSize=%2").arg(user).arg(PageSize);
    const auto items = std::make_shared<OwnedItems>();
    std::optional<qint64> lastId;
    size_t rowCount = 0;
    while (true) {
        const QString path = lastId ? firstPath + "&lastId=" + QString::number(*lastId) : firstPath;
        const auto answer = co_await m_backend.Read(path, m_session->Ended(), [user, lastId](const QString& text) {
            const auto page = Contract().Read<ItemsPage>(text);
            // Ids fall from page to page, so after a `lastId` of 40 the next page may begin with
            // 39 but not with 40. Otherwise rows could repeat and the loop might never end.
            const bool goesOn = !lastId || page.items.isEmpty() || page.items.first().id < *lastId;
            Require(page.targetUserId == user && goesOn, "Invalid ownership page.");
            return page;
        });
        // Tested before the answer's own error, because the end of the session also cancels the
        // reading and would otherwise show as a plain cancellation.
        if (m_session->IsEnded())
            co_return SessionChangedError();
        if (answer.IsFailure())
            co_return answer.Error();
        const ItemsPage& page = answer.Value();
        rowCount += size_t(page.items.size());
        // Exactly 100,000 rows still pass. Beyond that the whole load fails instead of returning a
        // shortened list, which would make owned items look missing.
        if (rowCount > MaxItems)
            co_return ApiError(ApiErrorKind::LimitExceeded, "Ownership item limit reached.");

        for (const ItemRow& row : page.items)
            items->Add({row.groupId, row.itemId, row.isActive});
        if (!page.hasMore)
            co_return ApiResult<std::shared_ptr<OwnedItems>>::Ok(items);
        lastId = page.nextLastId;
    }
}

Task<ApiResult<bool>> CustomizationService::BuyAsync(QString username, int group, int item,
                                                     CancellationToken token) const {
    using LoginRequestPaths::Encode;
    // Both `arg` calls belong to the last piece only. Applied to the whole path, they could take a
    // percent sign in the encoded token or name for a placeholder.
    const QString path = "services/UpdateCustomizationNew?TokenUser=" + Encode(m_session->Token) +
                         "&usernameSender=" + Encode(username) + QString("&category=%1&idItem=%2").arg(group).arg(item);
    return m_backend.Change(path, {}, token, [](const QString& answer) {
        const std::optional<int> code = ParseRecord<int>(answer);
        // The answer is a bare number: 1 means bought, 0 or less is a refusal that carries the
        // code along, and 2 or text that is no number makes the receipt invalid.
        Require(code && *code <= 1, "Invalid purchase receipt.");
        if (*code < 1)
            throw ServiceFailure({ApiErrorKind::Rejected, "The purchase was refused.", 0, {}, {}, *code});
        return true;
    });
}

Task<ApiResult<bool>> CustomizationService::SetActiveAsync(int group, int item, bool active,
                                                           CancellationToken token) const {
    const std::optional change = Json{{"groupId", group}, {"itemId", item}, {"isActive", active}};
    return m_backend.Change("user-customizations/items/set-active", change, token, [=](const QString& answer) {
        const auto receipt = Contract().Read<ActivationReceipt>(answer);
        // The refusal is told before the other fields are compared, so a refused receipt need not
        // name the change.
        if (!receipt.success)
            throw ServiceFailure({ApiErrorKind::Rejected, "The change was refused."});
        Require(receipt.groupId == group && receipt.itemId == item && receipt.isActive == active,
                "The receipt is another change's.");
        return true;
    });
}

Task<ApiResult<ConfirmedProfile>> CustomizationService::ReadChangeStateAsync(int group, int item) const {
    const QString path = QString("user-customizations/items/change-state?groupId=%1&itemId=%2").arg(group).arg(item);
    return m_backend.Read(path, m_session->Ended(), [=, user = m_session->UserId](const QString& answer) {
        const auto state = Contract().Read<ChangeState>(answer);
        Require(state.userId == user && state.groupId == group && state.itemId == item, "Invalid change state.");
        // Gem comes before avatar here, unlike in ChangeState. Both are int, so a swap would still
        // compile.
        return ConfirmedProfile{state.gem, state.avatar};
    });
}

} // namespace Dravelin
