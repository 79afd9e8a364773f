#pragma once

#include "realtime/protocol/Contracts.h"
#include "realtime/store/LocalPendingOutgoingMessage.h"

#include <QUuid>

namespace Dravelin::Realtime {

/// How much one request asks for, and how many pages one run reads at most.
struct RealtimeSyncOptions {
    int ConversationListLimit = 100;
    int MaxConversationListPages = 20;
    int PendingLimit = 200;
    int MaxPendingPages = 20;
    int ConversationChangesLimit = 100;
    int MaxConversationChangesPages = 20;
    int ConversationStateChangesLimit = 100;
    int MaxConversationStateChangesPages = 20;
    int HistoryReloadLimit = 100;
    /// Messages that one flush of the outbox tries.
    int OfflineOutgoingRetryLimit = 50;

    /// Brings each within what a service takes.
    void Validate();
};

/// What came of following one conversation's changes.
struct ConversationSyncResult {
    qint64 ConversationId = 0;
    int AppliedCount = 0;
    int IgnoredCount = 0;
    int MissingMessageChangeCount = 0;
    qint64 LastAppliedChangeId = 0;
    bool IsCursorStale = false;
    bool HistoryReloaded = false;
    bool HasMore = false;

    /// Only the limit of pages leaves more.
    bool StoppedAtMaxPages() const { return HasMore; }
};

/// A message was either accepted or queued.
struct RealtimeSendResult {
    QUuid ClientMessageId;
    std::optional<DirectSendAccepted> Accepted;
    /// As it now stands in the conversation.
    std::optional<DirectMessageReceived> AcceptedMessage;
    /// Why this device could not keep an accepted message; empty when it could.
    QString LocalPersistenceError;
    std::optional<LocalPendingOutgoingMessage> Pending;
    /// Why it was not sent at once, or nobody knows whether it has arrived.
    QString QueueReason;

    bool IsAccepted() const { return Accepted.has_value(); }
    bool LocalPersistenceSucceeded() const { return LocalPersistenceError.isEmpty(); }
    bool IsQueued() const { return Pending.has_value(); }
};

struct OfflineOutgoingFailure {
    QString ClientMessageId;
    QString ErrorCode;
    bool Retryable = false;
};

/// What came of one flush of the outbox.
struct OfflineOutgoingRetryResult {
    int AttemptedCount = 0;
    QList<DirectSendAccepted> Accepted;
    /// The same, as they now stand in their conversations.
    QList<DirectMessageReceived> AcceptedMessages;
    QList<OfflineOutgoingFailure> Failures;
    /// Those in which a message was accepted.
    QList<qint64> AffectedConversationIds;
    /// Further messages may be sent at once.
    bool HasMore = false;

    int AcceptedCount() const { return int(Accepted.size()); }
    int FailedCount() const { return int(Failures.size()); }
    void AddAccepted(const DirectSendAccepted& accepted, const DirectMessageReceived& message);
};

/// What came of one catch-up.
struct RealtimeSyncResult {
    QList<ConversationSummary> ConversationSummaries;
    bool ConversationListHasMore = false;
    /// In the order in which they first came up.
    QList<qint64> AffectedConversationIds;
    QList<qint64> ArchivedConversationIds;
    QList<ConversationStateChangeItem> PermissionChanges;
    QList<ConversationSyncResult> ConversationResults;
    int ConversationStateChangesAppliedCount = 0;
    int ConversationStateChangesIgnoredCount = 0;
    qint64 LastAppliedConversationStateChangeId = 0;
    bool ConversationStateChangesHasMore = false;
    bool ConversationStateCursorStale = false;
    int PendingMessageCount = 0;
    int AckedDeliveryCount = 0;
    bool PendingHasMore = false;
    std::optional<OfflineOutgoingRetryResult> OfflineOutgoingResult;

    void AddAffectedConversation(qint64 conversationId);
    void AddArchivedConversation(qint64 conversationId);
    void AddConversationResult(const ConversationSyncResult& result);
    /// The summary of that conversation shows it, too.
    void AddPermissionChange(const ConversationStateChangeItem& change);
};

} // namespace Dravelin::Realtime
