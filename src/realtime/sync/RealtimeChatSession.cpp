#include "realtime/sync/RealtimeChatSession.h"

namespace Dravelin::Realtime {

Task<ConversationSummary> RealtimeChatSession::OpenDirectConversationAsync(qint64 targetUserId,
                                                                           CancellationToken token) {
    const Scope scope(this, std::move(token));
    if (targetUserId < 1)
        throw std::out_of_range("targetUserId");
    const ConversationEnsureResult ensured =
        co_await scope(m_client.EnsureDirectConversationAsync(targetUserId, scope.Token()));
    const ConversationSummary conversation{.ConversationId = ensured.ConversationId,
                                           .Type = ConversationSummary::Direct,
                                           .Status = ensured.Status,
                                           .PeerUserId = ensured.PeerUserId,
                                           .LastMessageSequence = ensured.LastMessageSequence,
                                           .LastReadSequence = ensured.LastReadSequence,
                                           .LastActivityUnixMs = ensured.LastActivityUnixMs,
                                           .CanSend = ensured.CanSend,
                                           .CanRead = ensured.CanRead,
                                           .RetentionMode = ensured.RetentionMode,
                                           .RetentionDays = ensured.RetentionDays,
                                           .PermissionRevision = ensured.PermissionRevision,
                                           .DisplayName = ensured.DisplayName,
                                           .DisplayNameRevision = ensured.DisplayNameRevision,
                                           .UnreadCount = ensured.UnreadCount,
                                           .UnreadRevision = ensured.UnreadRevision};
    co_await SaveConversationSummaryAsync(conversation, scope.Token());
    co_return conversation;
}

} // namespace Dravelin::Realtime
