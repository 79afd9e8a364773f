#pragma once

#include "api/ApiResult.h"
#include "core/Task.h"
#include "protocol/records/Profiles.h"

namespace Dravelin {

struct LegacyBadgePage {
    /// Newest first.
    QList<UserAchivement> Items;
    bool HasMore = false;
    /// The cursor of the following page; only with `HasMore`.
    std::optional<int> Next;
};

/// Reads a user's badges a page at a time, and refuses a page that is not the one asked for.
class LegacyBadgeClient {
public:
    static constexpr int PageSize = 20;
    using Get = std::function<Task<ApiResult<QString>>(QString path, QString userToken, CancellationToken)>;

    /// Throws without a function.
    explicit LegacyBadgeClient(Get get);

    /// `cursor` is -1 for the first page, else the `Next` of the page before. Never throws.
    Task<ApiResult<LegacyBadgePage>> Read(int target, int cursor, QString token, CancellationToken ct = {}) const;

private:
    Get m_get;
};

} // namespace Dravelin
