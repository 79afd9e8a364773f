#pragma once

#include "core/Task.h"
#include "realtime/protocol/Contracts.h"
#include "realtime/store/Database.h"
#include "realtime/store/LocalPendingOutgoingMessage.h"

#include <QMap>
#include <QSet>

namespace Dravelin::Realtime {

struct RealtimeLocalStoreOptions {
    QString DatabasePath;
    /// Whose messages these are. 0 asks for no owner.
    qint64 UserId = 0;
    int BusyTimeoutMilliseconds = 5000;
    /// In SQLite's words, as the next. One that it does not know, or that could cost the file, counts as the default.
    QString JournalMode = "WAL";
    /// With the default, a delivery is acknowledged once its message is safe from a power cut, too.
    QString Synchronous = "FULL";
    /// Of a page for which its reader gives none.
    int DefaultConversationLimit = 100;
    int DefaultHistoryLimit = 100;
    /// Keeps what a read receipt of the peer says, within the step that passes it. On another thread.
    std::function<void(Database&, const ReadReceiptReceived&)> SavePeerRead;

    /// Throws a std::logic_error.
    void Validate() const;
};

/// What came of a page of the user's state changes.
struct ConversationStateChangesApplyResult {
    int AppliedCount = 0;
    int IgnoredCount = 0;
    bool IsCursorStale = false;
    qint64 LastAppliedStateChangeId = 0;
    /// Hidden now, since the archiving covers all their messages.
    QList<qint64> ArchivedConversationIds;
    /// The changes of permissions that took effect.
    QList<ConversationStateChangeItem> PermissionChanges;
    /// What is stored now for each conversation that a permission came for.
    QList<ConversationStateChangeItem> EffectivePermissions;
};

/// One user's conversations, messages and outbox in an SQLite file. The operations run one after the other on other
/// threads, and go on when the store is destroyed. They throw a DatabaseError, having changed nothing. A limit below 1
/// stands for the usual one.
class SqliteRealtimeLocalStore {
public:
    static constexpr int CurrentSchemaVersion = 8;

    explicit SqliteRealtimeLocalStore(RealtimeLocalStoreOptions options);
    virtual ~SqliteRealtimeLocalStore() = default;

    /// Makes the file, or brings it up to date. Before anything else. It fails for the file of another owner, which it
    /// leaves as it is. A damaged one is put aside, and a new one begun with what can still be read of the outbox.
    virtual Task<> InitializeAsync();

    /// The conversations that are readable and not archived, the most recent first.
    Task<QList<ConversationSummary>> LoadConversationsAsync(int limit);
    Task<> SaveConversationSummariesAsync(QList<ConversationSummary> conversations);
    Task<> SaveUnreadCountAsync(qint64 conversationId, std::optional<qint64> unreadCount, qint64 unreadRevision);

    /// The newest messages before `beforeSequence`, or of all, the oldest first. A conversation that may not be read
    /// gives a RealtimeProtocolErrorException.
    Task<ConversationHistoryResult> LoadHistoryAsync(qint64 conversationId, std::optional<qint64> beforeSequence,
                                                     int limit);
    Task<> SaveMessagesAsync(QList<DirectMessageReceived> messages);
    /// With `replaces` the page takes the place of the messages that it covers, and the cursor of the changes is set.
    Task<> SaveHistoryAsync(ConversationHistoryResult history, bool replaces, qint64 latestAvailableChangeId);

    Task<qint64> LoadConversationChangeCursorAsync(qint64 conversationId);
    Task<> ApplyConversationChangesAsync(ConversationChangesResult changes);
    /// For a change that was pushed, and so is not told in the order of its log.
    Task<> ApplyLiveChangeAsync(ConversationChangeItem change);
    Task<qint64> LoadConversationStateChangeCursorAsync();
    Task<> ResetConversationStateChangeCursorAsync();
    Task<ConversationStateChangesApplyResult>
    ApplyConversationStateChangesAsync(ConversationStateChangesResult changes);
    Task<> ArchiveConversationAsync(qint64 conversationId, qint64 archivedThroughSequence, qint64 archivedAtUnixMs);
    /// Up to which message each conversation is archived.
    Task<QMap<qint64, qint64>> LoadArchiveBoundariesAsync();

    struct QueuedMessage {
        LocalPendingOutgoingMessage Message;
        /// Nothing that holds it up waits before it in its conversation.
        bool IsNext = false;
    };
    /// Puts the message behind those that wait. One that is there already, by its id, stays as it is.
    Task<QueuedMessage> QueueOutgoingAsync(LocalPendingOutgoingMessage message);
    /// All that wait, those that have failed for good among them, the oldest first.
    Task<QList<LocalPendingOutgoingMessage>> LoadPendingOutgoingAsync(std::optional<qint64> conversationId, int limit);
    /// The oldest that may be sent now and was made after that time, marked as being sent, or none. `except` are
    /// conversations.
    Task<std::optional<LocalPendingOutgoingMessage>> TakeNextOutgoingAsync(std::optional<qint64> conversationId,
                                                                           qint64 after, QSet<qint64> except);
    /// Keeps no text in the outbox.
    Task<> MarkPendingOutgoingAcceptedAsync(QString clientMessageId, DirectMessageReceived message);
    Task<> MarkPendingOutgoingFailedAsync(QString clientMessageId, QString errorCode, bool retryable, int attemptCount);
    /// One that has failed may be sent again, as the same message and in its old place.
    Task<> RetryOutgoingAsync(QString clientMessageId);
    /// Answers as which message the service has accepted it meanwhile, or 0.
    Task<qint64> RemovePendingOutgoingAsync(QString clientMessageId);
    /// Removes what has failed in that conversation.
    Task<> RemoveFailedOutgoingAsync(qint64 conversationId);
    /// Whether any could be sent now.
    Task<bool> HasWaitingOutgoingAsync();

protected:
    /// Runs `work(database)` in turn, in a transaction.
    template <class Work, class T = std::invoke_result_t<Work, Database&>>
    Task<T> RunExclusiveAsync(Work work) {
        return RunInTurn<T>([core = m_core, work = std::move(work)]() mutable {
            Database& database = core->Open();
            Database::Transaction transaction(database);
            if constexpr (std::is_void_v<T>) {
                work(database);
                transaction.Commit();
            } else {
                T result = work(database);
                transaction.Commit();
                return result;
            }
        });
    }

private:
    /// What the running operations share.
    struct Core {
        Database& Open();
        /// Opens the file, and makes what it lacks.
        void Prepare(const QString& path, const QList<LocalPendingOutgoingMessage>& unsent = {});
        void ReplaceDamaged();

        const RealtimeLocalStoreOptions options;
        std::optional<Database> database;
        bool isReady = false;
    };

    template <class T>
    Task<T> RunInTurn(std::function<T()> work) {
        const Completion<> isOver;
        const Completion<> before = std::exchange(m_last, isOver);
        const auto pass = qScopeGuard([isOver] { isOver.TrySet(); });
        co_await before;
        if constexpr (std::is_void_v<T>)
            co_await RunInBackground(std::move(work));
        else
            co_return co_await RunInBackground(std::move(work));
    }

    const std::shared_ptr<Core> m_core;
    /// Done when the operation that was last in the queue is over.
    Completion<> m_last;
};

} // namespace Dravelin::Realtime
