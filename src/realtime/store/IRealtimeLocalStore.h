#pragma once

#include "core/Task.h"
#include "realtime/protocol/Contracts.h"
#include "realtime/store/Database.h"
#include "realtime/store/LocalPendingOutgoingMessage.h"

#include <QMap>
#include <QSet>

namespace Dravelin::Realtime {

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

struct QueuedMessage {
    LocalPendingOutgoingMessage Message;
    /// Nothing that holds it up waits before it in its conversation.
    bool IsNext = false;
};

/// What catching up and sending need of the place where one user's conversations, messages and outbox are kept. The
/// operations run one after the other. They throw a DatabaseError, having changed nothing. A limit below 1 stands for
/// the usual one.
class IRealtimeLocalStore {
public:
    virtual ~IRealtimeLocalStore() = default;

    /// Before anything else. It fails for what belongs to another owner, and leaves that as it is.
    virtual Task<> InitializeAsync() = 0;

    /// The conversations that are readable and not archived, the most recent first.
    virtual Task<QList<ConversationSummary>> LoadConversationsAsync(int limit) = 0;
    virtual Task<> SaveConversationSummariesAsync(QList<ConversationSummary> conversations) = 0;

    /// The newest messages before `beforeSequence`, or of all, the oldest first. A conversation that may not be read
    /// gives a RealtimeProtocolErrorException.
    virtual Task<ConversationHistoryResult> LoadHistoryAsync(qint64 conversationId,
                                                             std::optional<qint64> beforeSequence, int limit) = 0;
    virtual Task<> SaveMessagesAsync(QList<DirectMessageReceived> messages) = 0;
    /// With `replaces` the page takes the place of the messages that it covers, and the cursor of the changes is set.
    virtual Task<> SaveHistoryAsync(ConversationHistoryResult history, bool replaces,
                                    qint64 latestAvailableChangeId) = 0;

    virtual Task<qint64> LoadConversationChangeCursorAsync(qint64 conversationId) = 0;
    virtual Task<> ApplyConversationChangesAsync(ConversationChangesResult changes) = 0;
    virtual Task<qint64> LoadConversationStateChangeCursorAsync() = 0;
    virtual Task<> ResetConversationStateChangeCursorAsync() = 0;
    virtual Task<ConversationStateChangesApplyResult>
    ApplyConversationStateChangesAsync(ConversationStateChangesResult changes) = 0;
    virtual Task<> ArchiveConversationAsync(qint64 conversationId, qint64 archivedThroughSequence,
                                            qint64 archivedAtUnixMs) = 0;

    /// Puts the message behind those that wait. One that is there already, by its id, stays as it is.
    virtual Task<QueuedMessage> QueueOutgoingAsync(LocalPendingOutgoingMessage message) = 0;
    /// All that wait, those that have failed for good among them, the oldest first.
    virtual Task<QList<LocalPendingOutgoingMessage>> LoadPendingOutgoingAsync(std::optional<qint64> conversationId,
                                                                              int limit) = 0;
    /// The oldest that may be sent now and was made after that time, marked as being sent, or none. `except` are
    /// conversations.
    virtual Task<std::optional<LocalPendingOutgoingMessage>>
    TakeNextOutgoingAsync(std::optional<qint64> conversationId, qint64 after, QSet<qint64> except) = 0;
    /// Keeps no text in the outbox.
    virtual Task<> MarkPendingOutgoingAcceptedAsync(QString clientMessageId, DirectMessageReceived message) = 0;
    virtual Task<> MarkPendingOutgoingFailedAsync(QString clientMessageId, QString errorCode, bool retryable,
                                                  int attemptCount) = 0;
    /// Answers as which message the service has accepted it meanwhile, or 0.
    virtual Task<qint64> RemovePendingOutgoingAsync(QString clientMessageId) = 0;
};

/// A local store may be one of these, too.
class IRealtimeArchiveBoundaryStore {
public:
    virtual ~IRealtimeArchiveBoundaryStore() = default;
    /// Up to which message each conversation is archived.
    virtual Task<QMap<qint64, qint64>> LoadArchiveBoundariesAsync() = 0;
};
class IRealtimeUnreadStore {
public:
    virtual ~IRealtimeUnreadStore() = default;
    virtual Task<> SaveUnreadCountAsync(qint64 conversationId, std::optional<qint64> unreadCount,
                                        qint64 unreadRevision) = 0;
};

} // namespace Dravelin::Realtime
