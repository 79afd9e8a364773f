#include "app/menu/badges/LegacyBadgeClient.h"

#include "core/Contract.h"

namespace Dravelin {

namespace {

constexpr Contract Answers;

struct Page {
    int targetUserId = 0;
    QList<UserAchivement> items;
    bool hasMore = false;
    std::optional<int> nextLastAchievementId;
    RECORD(targetUserId, items | UpTo(LegacyBadgeClient::PageSize) | Descending(&UserAchivement::Id), hasMore,
           nextLastAchievementId)

    std::string_view Contradiction() const {
        const std::optional<int> next = hasMore && !items.isEmpty() ? std::optional(items.last().Id) : std::nullopt;
        return nextLastAchievementId != next || hasMore != next.has_value() ? "does not lead to its next page" : "";
    }
};

LegacyBadgePage ReadPage(const QString& body, int target, int cursor) {
    const Page page = Answers.Read<Page>(body);
    Require(page.targetUserId == target && std::ranges::all_of(page.items,
                                                               [&](const UserAchivement& badge) {
                                                                   return badge.UserID == target && badge.Id >= 1 &&
                                                                          (cursor == -1 || badge.Id < cursor);
                                                               }),
            "The badges are not those that were asked for.");
    return {page.items, page.hasMore, page.nextLastAchievementId};
}

} // namespace

LegacyBadgeClient::LegacyBadgeClient(const UserBackend& backend)
    : m_backend(backend, {"BADGES_CANCELLED", "INVALID_BADGE_RESPONSE"}) {}

Task<ApiResult<LegacyBadgePage>> LegacyBadgeClient::Read(int target, int cursor, CancellationToken ct) const {
    if (target < 1 || cursor == 0 || cursor < -1)
        return RefuseCall<LegacyBadgePage>("INVALID_BADGE_REQUEST");
    const QString path = QString("services/GetUserAchievementsById?targetUserId=%1&lastAchievementId=%2&pageSize=%3")
                             .arg(target)
                             .arg(cursor)
                             .arg(PageSize);
    return m_backend.Read(path, ct, [=](const QString& answer) { return ReadPage(answer, target, cursor); });
}

} // namespace Dravelin
