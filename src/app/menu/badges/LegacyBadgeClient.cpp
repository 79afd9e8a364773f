#include "app/menu/badges/LegacyBadgeClient.h"

namespace Dravelin {

namespace {

constexpr qint64 HighestId = std::numeric_limits<int>::max();

void Require(bool holds) {
    if (!holds)
        throw JsonError("The badge page breaks its contract.");
}

/// Null when it is absent. Names match in any case.
const Json& Member(const Json& object, const char* name) {
    static const Json absent;
    Require(object.is_object());
    for (auto member = object.begin(); member != object.end(); ++member)
        if (qstricmp(member.key().c_str(), name) == 0)
            return *member;
    return absent;
}

int Id(const Json& value) {
    Require(value.is_number_integer() && value.get<qint64>() >= 1 && value.get<qint64>() <= HighestId);
    return value.get<int>();
}

QString OptionalText(const Json& value) {
    return value.is_null() ? QString() : value.get<QString>();
}

LegacyBadgePage ParsePage(const QString& body, int target, int cursor) {
    const Json reply = ParseJson(body.toUtf8(), {.duplicates = JsonOptions::Duplicates::RejectedIgnoringCase});
    const Json& items = Member(reply, "items");
    Require(Id(Member(reply, "targetUserId")) == target && items.is_array() &&
            items.size() <= LegacyBadgeClient::PageSize);

    LegacyBadgePage page{.HasMore = Member(reply, "hasMore").get<bool>()};
    qint64 above = cursor == -1 ? HighestId + 1 : cursor;
    for (const Json& item : items) {
        const int id = Id(Member(item, "Id"));
        Require(id < above && Id(Member(item, "UserID")) == target);
        page.Items.append({id, target, OptionalText(Member(item, "Title")), OptionalText(Member(item, "Img"))});
        above = id;
    }

    const Json& next = Member(reply, "nextLastAchievementId");
    if (page.HasMore)
        page.Next = Id(next);
    Require(page.HasMore ? !page.Items.isEmpty() && page.Next == page.Items.last().Id : next.is_null());
    return page;
}

} // namespace

LegacyBadgeClient::LegacyBadgeClient(Get get) : m_get(std::move(get)) {
    if (!m_get)
        throw std::invalid_argument("get");
}

Task<ApiResult<LegacyBadgePage>> LegacyBadgeClient::Read(int target, int cursor, QString token,
                                                         CancellationToken ct) const {
    if (target < 1 || cursor == 0 || cursor < -1 || token.isEmpty())
        co_return ApiError(ApiErrorKind::InvalidRequest, "INVALID_BADGE_REQUEST");
    try {
        ThrowIfCancelled(ct);
        const QString path =
            QString("services/GetUserAchievementsById?targetUserId=%1&lastAchievementId=%2&pageSize=%3")
                .arg(target)
                .arg(cursor)
                .arg(PageSize);
        const ApiResult<QString> reply = co_await m_get(path, token, ct);
        ThrowIfCancelled(ct);
        if (reply.IsFailure())
            co_return reply.FailAs<LegacyBadgePage>();
        co_return ApiResult<LegacyBadgePage>::Ok(ParsePage(reply.Value(), target, cursor));
    } catch (const OperationCancelled&) {
        co_return ApiError(ApiErrorKind::Cancelled, "BADGES_CANCELLED");
    } catch (const std::exception&) {
        co_return ApiError(ApiErrorKind::Parse, "INVALID_BADGE_RESPONSE");
    }
}

} // namespace Dravelin
