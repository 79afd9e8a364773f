#include "realtime/sync/RealtimeChatSession.h"

namespace Dravelin::Realtime {

Task<RealtimeSyncResult> RealtimeChatSession::ConnectAndSyncAsync(QString serverUri, QString authToken,
                                                                  QString username, QList<qint64> conversationIds,
                                                                  CancellationToken token) {
    const Scope scope(this, std::move(token));
    if (!m_client.IsReady())
        co_await scope(m_client.ConnectAsync(serverUri, authToken, username, scope.Token()));
    co_return co_await SyncAfterReconnectAsync(conversationIds, scope.Token());
}

void RealtimeChatSession::Disconnect(bool clearInMemoryStore) {
    m_client.Disconnect();
    if (clearInMemoryStore)
        m_store.Clear();
}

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

Task<RealtimeSendResult> RealtimeChatSession::SendOrQueueTextMessageAsync(qint64 conversationId, qint64 recipientUserId,
                                                                          QString text, QUuid clientMessageId) {
    return SendOrQueueMessageAsync(conversationId, recipientUserId, clientMessageId, MessageContentType::Text,
                                   text.toUtf8());
}

} // namespace Dravelin::Realtime
