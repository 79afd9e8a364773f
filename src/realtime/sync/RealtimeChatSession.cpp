#include "realtime/sync/RealtimeChatSession.h"

namespace Dravelin::Realtime {

Task<AuthResult> RealtimeChatSession::ConnectAsync(QString serverUri, QString authToken, QString username,
                                                   CancellationToken token) {
    const Scope scope(this, std::move(token));
    AuthResult auth{.UserId = m_client.AuthenticatedUserId()};
    if (!IsReady())
        auth = co_await scope(m_client.ConnectAsync(serverUri, authToken, username, scope.Token()));
    m_store.CurrentUserId = auth.UserId;
    co_return auth;
}

Task<RealtimeSyncResult> RealtimeChatSession::ConnectAndSyncAsync(QString serverUri, QString authToken,
                                                                  QString username, QList<qint64> conversationIds,
                                                                  CancellationToken token) {
    const Scope scope(this, std::move(token));
    co_await ConnectAsync(serverUri, authToken, username, scope.Token());
    co_return co_await SyncAfterReconnectAsync(conversationIds, scope.Token());
}

Task<RealtimeDisconnectResult> RealtimeChatSession::DisconnectAsync(bool clearInMemoryStore,
                                                                    bool reloadLocalConversations,
                                                                    int localConversationLimit,
                                                                    CancellationToken token) {
    const Scope scope(this, std::move(token));
    m_client.Disconnect();
    // Whoever hears of it may end this.
    scope.ThrowIfOver();
    if (clearInMemoryStore)
        m_store.Clear();
    RealtimeDisconnectResult result{.ClearedInMemoryStore = clearInMemoryStore};
    if (reloadLocalConversations && HasLocalStore())
        result.CachedConversations = co_await LoadCachedConversationsAsync(localConversationLimit, scope.Token());
    co_return result;
}

Task<ConversationHistoryResult> RealtimeChatSession::LoadCachedHistoryAsync(qint64 conversationId,
                                                                            std::optional<qint64> beforeSequence,
                                                                            int limit, CancellationToken token) {
    const ConversationHistoryResult page =
        co_await LoadLocalHistoryAsync(conversationId, beforeSequence, limit, std::move(token));
    m_store.MergeHistory(page).DoubtGaps();
    co_return page;
}

Task<RealtimeOpenConversationResult> RealtimeChatSession::OpenDirectConversationAsync(qint64 targetUserId,
                                                                                      bool loadServerHistory,
                                                                                      int historyLimit,
                                                                                      CancellationToken token) {
    const Scope scope(this, std::move(token));
    if (targetUserId < 1)
        throw std::out_of_range("targetUserId");
    RealtimeOpenConversationResult opened;
    opened.Conversation = co_await scope(m_client.EnsureDirectConversationAsync(targetUserId, scope.Token()));
    co_await SaveConversationSummaryAsync(ToDirectConversationSummary(opened.Conversation), scope.Token());
    if (loadServerHistory)
        opened.History =
            co_await LoadServerHistoryAsync(opened.Conversation.ConversationId, {}, historyLimit, true, scope.Token());
    co_return opened;
}

ConversationSummary RealtimeChatSession::ToDirectConversationSummary(const ConversationEnsureResult& ensured) {
    return {.ConversationId = ensured.ConversationId,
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
}

Task<RealtimeSendResult>
RealtimeChatSession::SendOrQueueDirectMessageAsync(qint64 conversationId, qint64 recipientUserId, QUuid clientMessageId,
                                                   MessageContentType contentType, QByteArray payload) {
    if (recipientUserId < 1)
        throw std::out_of_range("recipientUserId");
    co_return co_await SendOrQueueMessageAsync(conversationId, recipientUserId, clientMessageId, contentType, payload);
}

} // namespace Dravelin::Realtime
