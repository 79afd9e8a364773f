#include "account/CustomizationService.h"

#include "api/FailedChange.h"
#include "api/LoginRequestPaths.h"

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

ApiError UnreadableReceipt() {
    return AsFailedChange({ApiErrorKind::Parse, "Invalid change receipt."});
}

} // namespace

ApiError SessionChangedError() {
    return {ApiErrorKind::SessionChanged, "The authenticated session changed."};
}

CustomizationService::CustomizationService(std::shared_ptr<ICustomizationItemsTransport> transport, SessionPtr session)
    : m_transport(std::move(transport)), m_session(std::move(session)) {}

Task<ApiResult<std::shared_ptr<OwnedItems>>> CustomizationService::LoadOwnedItemsAsync() const {
    const QString firstPath =
        QString("user-customizations/users/%1/items?pageSize=%2").arg(m_session->UserId).arg(PageSize);
    const auto items = std::make_shared<OwnedItems>();
    std::optional<qint64> lastId;
    size_t rowCount = 0;
    while (true) {
        const QString path = lastId ? firstPath + "&lastId=" + QString::number(*lastId) : firstPath;
        const auto answer = ReadStrictly<ItemsPage>(
            co_await m_transport->GetAsync(path, m_session->Token, m_session->Ended()), Binding::Strict);
        if (m_session->IsEnded())
            co_return SessionChangedError();
        if (answer.IsFailure())
            co_return answer.Error();
        const ItemsPage& page = answer.Value();
        const bool goesOn = !lastId || page.items.isEmpty() || page.items.first().id < *lastId;
        if (page.targetUserId != m_session->UserId || !goesOn)
            co_return ApiError(ApiErrorKind::Parse, "Invalid ownership page.");
        rowCount += size_t(page.items.size());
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
    const QString path = "services/UpdateCustomizationNew?TokenUser=" + Encode(m_session->Token) +
                         "&usernameSender=" + Encode(username) + QString("&category=%1&idItem=%2").arg(group).arg(item);
    const ApiResult<int> code = ReadStrictly<int>(co_await m_transport->GetAsync(path, m_session->Token, token));
    if (code.IsFailure())
        co_return AsFailedChange(code.Error());
    if (code.Value() > 1)
        co_return UnreadableReceipt();
    if (code.Value() < 1)
        co_return ApiError(ApiErrorKind::Rejected, "The purchase was refused.", 0, {}, {}, code.Value());
    co_return ApiResult<bool>::Ok(true, code.UserSyncVersion());
}

Task<ApiResult<bool>> CustomizationService::SetActiveAsync(int group, int item, bool active,
                                                           CancellationToken token) const {
    const Json change{{"groupId", group}, {"itemId", item}, {"isActive", active}};
    const auto answer = ReadStrictly<ActivationReceipt>(
        co_await m_transport->PostAsync("user-customizations/items/set-active", change, m_session->Token, token),
        Binding::Strict);
    if (answer.IsFailure())
        co_return AsFailedChange(answer.Error());
    const ActivationReceipt& receipt = answer.Value();
    if (!receipt.success)
        co_return ApiError(ApiErrorKind::Rejected, "The change was refused.");
    if (receipt.groupId != group || receipt.itemId != item || receipt.isActive != active)
        co_return UnreadableReceipt();
    co_return ApiResult<bool>::Ok(true, answer.UserSyncVersion());
}

Task<ApiResult<ConfirmedProfile>> CustomizationService::ReadChangeStateAsync(int group, int item) const {
    const QString path = QString("user-customizations/items/change-state?groupId=%1&itemId=%2").arg(group).arg(item);
    const auto answer = ReadStrictly<ChangeState>(
        co_await m_transport->GetAsync(path, m_session->Token, m_session->Ended()), Binding::Strict);
    if (answer.IsFailure())
        co_return answer.Error();
    const ChangeState& state = answer.Value();
    if (state.userId != m_session->UserId || state.groupId != group || state.itemId != item)
        co_return ApiError(ApiErrorKind::Parse, "Invalid change state.");
    co_return ApiResult<ConfirmedProfile>::Ok({state.gem, state.avatar}, answer.UserSyncVersion());
}

} // namespace Dravelin
