#include "account/CustomizationService.h"

#include "api/LoginRequestPaths.h"

namespace Dravelin {

namespace {

// What an answer must have is optional here, so that a missing member is seen instead of read as 0.

struct ItemRow {
    std::optional<qint64> id;
    std::optional<int> groupId;
    std::optional<int> itemId;
    std::optional<bool> isActive;
    RECORD(id, groupId, itemId, isActive)
};

struct ItemsPage {
    std::optional<int> targetUserId;
    std::optional<std::vector<ItemRow>> items;
    std::optional<bool> hasMore;
    std::optional<qint64> nextLastId;
    RECORD(targetUserId, items, hasMore, nextLastId)
};

struct ActivationReceipt {
    std::optional<bool> success;
    std::optional<int> groupId;
    std::optional<int> itemId;
    std::optional<bool> isActive;
    RECORD(success, groupId, itemId, isActive)
};

struct ChangeState {
    std::optional<int> userId;
    std::optional<int> groupId;
    std::optional<int> itemId;
    std::optional<int> avatar;
    std::optional<int> gem;
    RECORD(userId, groupId, itemId, avatar, gem)
};

/// A page is the user's own, whole, descends from `lastId` and, if there is more, leads further down.
bool IsSound(const ItemsPage& page, int userId, std::optional<qint64> lastId) {
    if (page.targetUserId != userId || !page.items || !page.hasMore)
        return false;
    for (const ItemRow& row : *page.items) {
        if (!row.id || !row.groupId || !row.itemId || !row.isActive || (lastId && row.id >= lastId))
            return false;
        lastId = row.id;
    }
    return !*page.hasMore || (!page.items->empty() && page.nextLastId == lastId);
}

/// Only a refusal is certain: after anything else the server may have made the change.
ApiError AsFailedChange(ApiError error) {
    const qint64 status = error.HttpStatus;
    const bool wasNeverSent = error.Kind == ApiErrorKind::Auth || error.Kind == ApiErrorKind::InvalidRequest;
    const bool wasRefused = status >= 400 && status < 500 && status != 408 && status != 429;
    error.OperationMayHaveCompleted |= !wasNeverSent && !wasRefused;
    return error;
}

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
        const auto answer =
            ReadStrictly<ItemsPage>(co_await m_transport->GetAsync(path, m_session->Token, m_session->Ended()));
        if (m_session->IsEnded())
            co_return SessionChangedError();
        if (answer.IsFailure())
            co_return answer.Error();
        const ItemsPage& page = answer.Value();
        if (!IsSound(page, m_session->UserId, lastId))
            co_return ApiError(ApiErrorKind::Parse, "Invalid ownership page.");
        rowCount += page.items->size();
        if (rowCount > MaxItems)
            co_return ApiError(ApiErrorKind::LimitExceeded, "Ownership item limit reached.");

        for (const ItemRow& row : *page.items)
            items->Add({*row.groupId, *row.itemId, *row.isActive});
        if (!*page.hasMore)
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
        co_await m_transport->PostAsync("user-customizations/items/set-active", change, m_session->Token, token));
    if (answer.IsFailure())
        co_return AsFailedChange(answer.Error());
    const ActivationReceipt& receipt = answer.Value();
    if (receipt.success == false)
        co_return ApiError(ApiErrorKind::Rejected, "The change was refused.");
    if (receipt.success != true || receipt.groupId != group || receipt.itemId != item || receipt.isActive != active)
        co_return UnreadableReceipt();
    co_return ApiResult<bool>::Ok(true, answer.UserSyncVersion());
}

Task<ApiResult<ConfirmedProfile>> CustomizationService::ReadChangeStateAsync(int group, int item) const {
    const QString path = QString("user-customizations/items/change-state?groupId=%1&itemId=%2").arg(group).arg(item);
    const auto answer =
        ReadStrictly<ChangeState>(co_await m_transport->GetAsync(path, m_session->Token, m_session->Ended()));
    if (answer.IsFailure())
        co_return answer.Error();
    const ChangeState& state = answer.Value();
    if (state.userId != m_session->UserId || state.groupId != group || state.itemId != item || !state.avatar ||
        !state.gem)
        co_return ApiError(ApiErrorKind::Parse, "Invalid change state.");
    co_return ApiResult<ConfirmedProfile>::Ok({*state.gem, *state.avatar}, answer.UserSyncVersion());
}

} // namespace Dravelin
