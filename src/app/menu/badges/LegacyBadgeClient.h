#pragma once

#include "api/UserBackend.h"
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

    explicit LegacyBadgeClient(const UserBackend& backend);

    /// `cursor` is -1 for the first page, else the `Next` of the page before.
    Task<ApiResult<LegacyBadgePage>> Read(int target, int cursor, CancellationToken ct = {}) const;

private:
    UserBackend m_backend;
};

} // namespace Dravelin
