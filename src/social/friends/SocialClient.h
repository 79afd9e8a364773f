#pragma once

#include "api/UserTransport.h"
#include "social/friends/SocialRecords.h"

namespace Dravelin::Social {

/// Reads and changes who is friends with whom, in the name of the user whose token each call takes. Its calls never
/// throw. A change whose answer was lost has `OperationMayHaveCompleted` and is not sent again.
class SocialClient {
public:
    static constexpr int PageSize = SocialPage::Size;

    /// Throws without a transport.
    explicit SocialClient(std::shared_ptr<IUserTransport> transport);

    /// A page of the user's own list (`self`), or of what another player shows of theirs.
    Task<ApiResult<SocialPage>> PageAsync(QString userToken, int target, bool self, SocialList list,
                                          std::optional<SocialCursor> cursor = {}, CancellationToken token = {}) const;
    Task<ApiResult<SocialCounts>> CountsAsync(QString userToken, int target, CancellationToken token = {}) const;
    Task<ApiResult<SocialRelationship>> RelationshipAsync(QString userToken, int target,
                                                          CancellationToken token = {}) const;
    Task<ApiResult<SocialPrivacy>> PrivacyAsync(QString userToken, CancellationToken token = {}) const;
    /// Gives what the service has stored.
    Task<ApiResult<SocialPrivacy>> SavePrivacyAsync(QString userToken, SocialPrivacy value,
                                                    CancellationToken token = {}) const;
    /// The answers to a request need `requestId`, all others `target`. A refusal's code is the error's `ServiceCode`.
    Task<ApiResult<int>> ActAsync(QString userToken, SocialAction action, int target, qint64 requestId,
                                  CancellationToken token = {}) const;

private:
    std::shared_ptr<IUserTransport> m_transport;
};

} // namespace Dravelin::Social
