#pragma once

#include "core/Scope.h"
#include "realtime/client/IRealtimeSyncClient.h"
#include "realtime/state/RealtimeConversationStore.h"
#include "realtime/store/IRealtimeLocalStore.h"
#include "realtime/sync/SyncResults.h"

namespace Dravelin::Realtime {

/// Keeps service, memory and disk in step: it sends or queues messages, catches up after a connect, and loads history.
/// Start one operation after the other, but for a catch-up; each ends with an OperationCancelled when this is destroyed
/// or its token is cancelled. Main thread only.
class RealtimeSyncCoordinator : public ScopeOwner {
public:
    /// All of them outlive this. Without a local store nothing is queued, and nothing outlasts the process.
    RealtimeSyncCoordinator(IRealtimeSyncClient& client, RealtimeConversationStore& store,
                            IRealtimeLocalStore* localStore = nullptr, RealtimeSyncOptions options = {});

    bool HasLocalStore() const { return m_localStore; }
    /// Some permissions could not be written. The next catch-up tries again.
    bool HasPendingPermissionWrites() const { return !m_pendingPermissions.isEmpty(); }
    /// Why. None once all are written.
    std::exception_ptr LastPermissionPersistenceError;
    /// Writes them now, if it can.
    Task<> RetryPermissionPersistenceAsync(CancellationToken token);

    /// Runs a step while no other operation does.
    using InTurn = std::function<Task<>(std::function<Task<>()>)>;
    static Task<> AtOnce(std::function<Task<>()> step) { co_await step(); }

    /// Fetches everything that has changed since the last time. `conversationIds` are followed in any case, and first.
    /// It may take long: with an `inTurn` other operations may run while it waits for answers.
    Task<RealtimeSyncResult> SyncAfterReconnectAsync(QList<qint64> conversationIds, CancellationToken token,
                                                     InTurn inTurn = AtOnce);
    /// Fetches a conversation's edits, deletions and read receipts.
    Task<ConversationSyncResult> SyncConversationChangesAsync(qint64 conversationId, CancellationToken token);

    /// With a local store the message is on disk before it leaves, and is queued when nobody knows whether it arrived,
    /// or others of its conversation still wait. The service's refusal is thrown.
    Task<RealtimeSendResult> SendOrQueueMessageAsync(qint64 conversationId, qint64 recipientUserId,
                                                     QUuid clientMessageId, MessageContentType contentType,
                                                     QByteArray payload);
    /// Only queues it, for the next flush. A time of 0 is now.
    Task<LocalPendingOutgoingMessage> QueueOutgoingMessageAsync(qint64 conversationId, qint64 recipientUserId,
                                                                QUuid clientMessageId, MessageContentType contentType,
                                                                QByteArray payload, qint64 createdAtUnixMs);
    /// Sends what waits, each conversation in its order. What the service has put off too often counts as failed, and
    /// lets the others pass.
    Task<OfflineOutgoingRetryResult> FlushPendingOutgoingAsync(std::optional<qint64> conversationId,
                                                               CancellationToken token);

    Task<ConversationArchiveResult> ArchiveConversationAsync(qint64 conversationId, CancellationToken token);
    /// Takes permissions that were pushed. False for older ones than are known.
    Task<bool> ApplyConversationPermissionsChangedAsync(ConversationStateChangeItem change, CancellationToken token);

    Task<> InitializeLocalStoreAsync(CancellationToken token);
    Task<> SaveConversationSummaryAsync(ConversationSummary conversation, CancellationToken token);
    Task<QList<ConversationSummary>> LoadLocalConversationsAsync(int limit, CancellationToken token);
    Task<ConversationHistoryResult> LoadLocalHistoryAsync(qint64 conversationId, std::optional<qint64> beforeSequence,
                                                          int limit, CancellationToken token);
    Task<ConversationHistoryResult> LoadServerHistoryAsync(qint64 conversationId, std::optional<qint64> beforeSequence,
                                                           int limit, bool replaceExistingMessages,
                                                           CancellationToken token);

private:
    struct CatchUp;

    /// The scope of an operation that needs the service.
    Scope BeginOnline(CancellationToken token);
    IRealtimeLocalStore& LocalStore() const;

    Task<> ListConversationsAsync(CatchUp& run);
    Task<> FollowStateChangesAsync(CatchUp& run);
    void ApplyStateChanges(const ConversationStateChangesResult& page, qint64 cursor, CatchUp& run);
    Task<> FetchPendingAsync(CatchUp& run);
    void ApplyPending(const QList<DirectMessageReceived>& messages, CatchUp& run);
    Task<> FollowConversationsAsync(QList<qint64> conversationIds, CatchUp& run);
    Task<> FollowConversationAsync(qint64 conversationId, CatchUp& run);
    Task<ConversationSyncResult> FollowChangesAsync(qint64 conversationId, InTurn inTurn, Scope scope);
    /// Memory goes on from where the disk has followed the conversation's changes.
    Task<> RestoreChangeCursorAsync(qint64 conversationId, Scope scope);
    Task<> ReloadHistoryAsync(qint64 conversationId, qint64 latestAvailableChangeId, InTurn inTurn, Scope scope);

    /// Sends it, and has it in memory, and on disk if that can be, once it is accepted.
    Task<RealtimeSendResult> DeliverAsync(LocalPendingOutgoingMessage message, Scope scope);

    Task<> SaveSummariesAsync(QList<ConversationSummary>& summaries, Scope scope);
    Task<> RestoreArchiveBoundariesAsync(Scope scope);
    void QueuePermissionWrite(qint64 conversationId);

    IRealtimeSyncClient& m_client;
    RealtimeConversationStore& m_store;
    IRealtimeLocalStore* const m_localStore;
    RealtimeSyncOptions m_options;
    /// How far the log of the user's state changes was followed, when there is no local store.
    qint64 m_stateCursor = 0;
    QSet<qint64> m_pendingPermissions;
};

} // namespace Dravelin::Realtime
