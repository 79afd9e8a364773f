#pragma once

#include "realtime/client/RealtimeClient.h"
#include "realtime/sync/RealtimeSyncCoordinator.h"

namespace Dravelin::Realtime {

struct RealtimeOpenConversationResult {
    ConversationEnsureResult Conversation;
    /// The newest page, if it was asked for.
    std::optional<ConversationHistoryResult> History;
};

struct RealtimeDisconnectResult {
    bool ClearedInMemoryStore = false;
    /// What is on disk, if it was asked for.
    QList<ConversationSummary> CachedConversations;
};

/// All that an application needs to talk over one `RealtimeClient`. It lets each operation end before the next begins,
/// also those for what was pushed.
class RealtimeChatSession : public RealtimeSyncCoordinator {
public:
    RealtimeChatSession(RealtimeClient& client, RealtimeConversationStore& store,
                        IRealtimeLocalStore* localStore = nullptr, RealtimeSyncOptions options = {})
        : RealtimeSyncCoordinator(client, store, localStore, options), m_client(client), m_store(store) {}

    bool IsReady() const { return m_client.IsReady(); }

    /// With a link it only tells who is signed in.
    Task<AuthResult> ConnectAsync(QString serverUri, QString authToken, QString username, CancellationToken token);
    /// Connects, unless there is a link, and catches up.
    Task<RealtimeSyncResult> ConnectAndSyncAsync(QString serverUri, QString authToken, QString username,
                                                 QList<qint64> conversationIds, CancellationToken token);
    /// What is known stays in memory, unless it is to be cleared.
    Task<RealtimeDisconnectResult> DisconnectAsync(bool clearInMemoryStore, bool reloadLocalConversations,
                                                   int localConversationLimit, CancellationToken token);

    Task<QList<ConversationSummary>> LoadCachedConversationsAsync(int limit, CancellationToken token) {
        return LoadLocalConversationsAsync(limit, std::move(token));
    }
    /// Has the page in memory, too.
    Task<ConversationHistoryResult> LoadCachedHistoryAsync(qint64 conversationId, std::optional<qint64> beforeSequence,
                                                           int limit, CancellationToken token);
    /// Finds the conversation with that user, or begins one.
    Task<RealtimeOpenConversationResult> OpenDirectConversationAsync(qint64 targetUserId, bool loadServerHistory,
                                                                     int historyLimit, CancellationToken token);
    static ConversationSummary ToDirectConversationSummary(const ConversationEnsureResult& ensured);

    Task<RealtimeSendResult> SendOrQueueTextMessageAsync(qint64 conversationId, QString text, QUuid clientMessageId) {
        return SendOrQueueMessageAsync(conversationId, 0, clientMessageId, MessageContentType::Text, text.toUtf8());
    }
    /// What is kept of a direct message here names its recipient.
    Task<RealtimeSendResult> SendOrQueueDirectMessageAsync(qint64 conversationId, qint64 recipientUserId,
                                                           QUuid clientMessageId, MessageContentType contentType,
                                                           QByteArray payload);
    Task<RealtimeSendResult> SendOrQueueDirectTextMessageAsync(qint64 conversationId, qint64 recipientUserId,
                                                               QString text, QUuid clientMessageId) {
        return SendOrQueueDirectMessageAsync(conversationId, recipientUserId, clientMessageId, MessageContentType::Text,
                                             text.toUtf8());
    }
    Task<OfflineOutgoingRetryResult> FlushQueueAsync(std::optional<qint64> conversationId, CancellationToken token) {
        return FlushPendingOutgoingAsync(conversationId, std::move(token));
    }

private:
    RealtimeClient& m_client;
    RealtimeConversationStore& m_store;
};

} // namespace Dravelin::Realtime
