#pragma once

#include "services/hub/AccountContext.h"
#include "social/friends/SocialRecords.h"

namespace Dravelin::Social {

/// Reads and changes who is friends with whom.
class SocialClient {
public:
    static constexpr int PageSize = SocialPage::Size;

    explicit SocialClient(const UserBackend& backend);

    /// A page of the user's own list (`self`), or of what another player shows of theirs.
    Task<ApiResult<SocialPage>> PageAsync(int target, bool self, SocialList list,
                                          std::optional<SocialCursor> cursor = {}, CancellationToken token = {}) const;
    Task<ApiResult<SocialCounts>> CountsAsync(int target, CancellationToken token = {}) const;
    Task<ApiResult<SocialRelationship>> RelationshipAsync(int target, CancellationToken token = {}) const;
    Task<ApiResult<SocialPrivacy>> PrivacyAsync(CancellationToken token = {}) const;
    /// Gives what the service has stored.
    Task<ApiResult<SocialPrivacy>> SavePrivacyAsync(SocialPrivacy value, CancellationToken token = {}) const;
    /// The answers to a request need `requestId`, all others `target`. A refusal's code is the error's `ServiceCode`.
    Task<ApiResult<int>> ActAsync(SocialAction action, int target, qint64 requestId,
                                  CancellationToken token = {}) const;

private:
    UserBackend m_backend;
};

using SocialContext = ClientContext<SocialClient, EndpointId::Social>;

} // namespace Dravelin::Social
