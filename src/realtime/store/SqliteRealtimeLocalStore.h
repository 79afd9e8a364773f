#pragma once

#include "realtime/store/IRealtimeLocalStore.h"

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

/// One user's conversations, messages and outbox in an SQLite file. The operations run on other threads, and go on when
/// the store is destroyed.
class SqliteRealtimeLocalStore : public IRealtimeLocalStore,
                                 public IRealtimeArchiveBoundaryStore,
                                 public IRealtimeUnreadStore {
public:
    static constexpr int CurrentSchemaVersion = 8;

    explicit SqliteRealtimeLocalStore(RealtimeLocalStoreOptions options);

    /// Makes the file, or brings it up to date. A damaged one is put aside, and a new one begun with what can still be
    /// read of the outbox.
    Task<> InitializeAsync() override;

    Task<QList<ConversationSummary>> LoadConversationsAsync(int limit) override;
    Task<> SaveConversationSummariesAsync(QList<ConversationSummary> conversations) override;
    Task<> SaveUnreadCountAsync(qint64 conversationId, std::optional<qint64> unreadCount,
                                qint64 unreadRevision) override;

    Task<ConversationHistoryResult> LoadHistoryAsync(qint64 conversationId, std::optional<qint64> beforeSequence,
                                                     int limit) override;
    Task<> SaveMessagesAsync(QList<DirectMessageReceived> messages) override;
    Task<> SaveHistoryAsync(ConversationHistoryResult history, bool replaces, qint64 latestAvailableChangeId) override;

    Task<qint64> LoadConversationChangeCursorAsync(qint64 conversationId) override;
    Task<> ApplyConversationChangesAsync(ConversationChangesResult changes) override;
    /// For a change that was pushed, and so is not told in the order of its log.
    Task<> ApplyLiveChangeAsync(ConversationChangeItem change);
    Task<qint64> LoadConversationStateChangeCursorAsync() override;
    Task<> ResetConversationStateChangeCursorAsync() override;
    Task<ConversationStateChangesApplyResult>
    ApplyConversationStateChangesAsync(ConversationStateChangesResult changes) override;
    Task<> ArchiveConversationAsync(qint64 conversationId, qint64 archivedThroughSequence,
                                    qint64 archivedAtUnixMs) override;
    Task<QMap<qint64, qint64>> LoadArchiveBoundariesAsync() override;

    Task<QueuedMessage> QueueOutgoingAsync(LocalPendingOutgoingMessage message) override;
    Task<QList<LocalPendingOutgoingMessage>> LoadPendingOutgoingAsync(std::optional<qint64> conversationId,
                                                                      int limit) override;
    Task<std::optional<LocalPendingOutgoingMessage>> TakeNextOutgoingAsync(std::optional<qint64> conversationId,
                                                                           qint64 after, QSet<qint64> except) override;
    Task<> MarkPendingOutgoingAcceptedAsync(QString clientMessageId, DirectMessageReceived message) override;
    Task<> MarkPendingOutgoingFailedAsync(QString clientMessageId, QString errorCode, bool retryable,
                                          int attemptCount) override;
    /// One that has failed may be sent again, as the same message and in its old place.
    Task<> RetryOutgoingAsync(QString clientMessageId);
    Task<qint64> RemovePendingOutgoingAsync(QString clientMessageId) override;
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
