#pragma once

#include "api/UserBackend.h"
#include "social/profile/collections/ProfileCollectionRecords.h"

namespace Dravelin::ProfileCollections {

/// Reads any player's collections a page at a time, and refuses a page that is not the one asked for.
class ProfileCollectionsClient {
public:
    static constexpr int PageSize = 20;
    /// By `ProfileCollectionItem::Group`.
    static constexpr std::array Series{"Playing", "Hosting", "Wins", "Vip"};

    explicit ProfileCollectionsClient(const UserBackend& backend);

    /// `filter` is the group or the series; `last` the `Next` of the page before, none for the first.
    Task<ApiResult<ProfileCollectionPage>> ReadAsync(ProfileCollectionKind kind, int target, int filter,
                                                     std::optional<qint64> last, CancellationToken ct = {}) const;

private:
    UserBackend m_backend;
};

} // namespace Dravelin::ProfileCollections
