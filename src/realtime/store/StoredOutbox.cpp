#include "realtime/store/SqliteRealtimeLocalStore.h"
#include "realtime/store/StoreRows.h"

// The messages that the service has not accepted yet. An accepted one keeps its row, without its text, so that the same
// id is never sent anew.

namespace Dravelin::Realtime {

using namespace StoreRows;

namespace {

constexpr auto Waiting = "State IN (0, 1, 3)";
constexpr int DefaultLimit = 100;

QByteArray Select(const QByteArray& condition) {
    return "SELECT ClientMessageId, ConversationId, RecipientUserId, ContentType, Payload, CreatedAtUnixMs,"
           " LastAttemptUnixMs, AttemptCount, State, LastErrorCode, Retryable FROM PendingOutgoingMessages WHERE " +
           condition;
}

LocalPendingOutgoingMessage MessageIn(const Query& row) {
    LocalPendingOutgoingMessage message;
    row.Read(message.ClientMessageId, message.ConversationId, message.RecipientUserId, message.ContentType,
             message.Payload, message.CreatedAtUnixMs, message.LastAttemptUnixMs, message.AttemptCount, message.State,
             message.LastErrorCode, message.Retryable);
    return message;
}

} // namespace

QList<LocalPendingOutgoingMessage> StoreRows::RescueOutgoing(Database& damaged, qint64 userId) {
    QList<LocalPendingOutgoingMessage> messages;
    // From both ends, each time up to what is broken. The `+` keeps SQLite from sorting, which would read all first.
    for (const char* order : {" ORDER BY rowid", " ORDER BY rowid DESC"}) {
        try {
            if (userId >= 1 && GetMetadata(damaged, OwnerKey) != userId)
                break;
            for (Query rows(damaged, Select(QByteArray("+") + Waiting + order)); rows.Next();)
                messages.append(MessageIn(rows));
        } catch (const DatabaseError&) {
        }
    }
    return messages;
}

void StoreRows::SaveOutgoing(Database& database, const QList<LocalPendingOutgoingMessage>& messages) {
    for (const LocalPendingOutgoingMessage& message : messages)
        database.Execute("INSERT OR IGNORE INTO PendingOutgoingMessages (ClientMessageId, ConversationId,"
                         " RecipientUserId, ContentType, Payload, CreatedAtUnixMs, LastAttemptUnixMs, AttemptCount,"
                         " State, LastErrorCode, Retryable) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                         message.ClientMessageId, message.ConversationId, message.RecipientUserId, message.ContentType,
                         message.Payload, message.CreatedAtUnixMs, message.LastAttemptUnixMs, message.AttemptCount,
                         message.State, message.LastErrorCode, message.Retryable);
}

Task<QueuedMessage> SqliteRealtimeLocalStore::QueueOutgoingAsync(LocalPendingOutgoingMessage message) {
    return RunExclusiveAsync([message](Database& database) {
        EnsureConversation(database, message.ConversationId);
        // The clock may stand still, or have been set back.
        database.Execute("INSERT INTO PendingOutgoingMessages (ClientMessageId, ConversationId, RecipientUserId,"
                         " ContentType, Payload, CreatedAtUnixMs) SELECT ?, ?, ?, ?, ?, MAX(?, COALESCE((SELECT"
                         " MAX(CreatedAtUnixMs) + 1 FROM PendingOutgoingMessages WHERE State IN (0, 1, 3)), 1))"
                         " WHERE true ON CONFLICT (ClientMessageId) DO NOTHING",
                         message.ClientMessageId, message.ConversationId, message.RecipientUserId, message.ContentType,
                         message.Payload, message.CreatedAtUnixMs >= 1 ? message.CreatedAtUnixMs : UnixMs());
        QueuedMessage queued;
        if (Query row(database, Select("ClientMessageId = ?"), message.ClientMessageId); row.Next())
            queued.Message = MessageIn(row);
        queued.IsNext =
            !Query(database,
                   "SELECT 1 FROM PendingOutgoingMessages WHERE State IN (0, 1, 3) AND Retryable = 1"
                   " AND AttemptCount < ? AND ConversationId = ? AND CreatedAtUnixMs < ? LIMIT 1",
                   LocalPendingOutgoingMessage::MostRefusals, message.ConversationId, queued.Message.CreatedAtUnixMs)
                 .Next();
        return queued;
    });
}

Task<QList<LocalPendingOutgoingMessage>>
SqliteRealtimeLocalStore::LoadPendingOutgoingAsync(std::optional<qint64> conversationId, int limit) {
    if (limit < 1)
        limit = DefaultLimit;
    return RunExclusiveAsync([=](Database& database) {
        QList<LocalPendingOutgoingMessage> messages;
        for (Query rows(database,
                        Select(QByteArray(Waiting) + " AND (?1 IS NULL OR ConversationId = ?1)"
                                                     " ORDER BY CreatedAtUnixMs, ClientMessageId LIMIT ?2"),
                        conversationId, limit);
             rows.Next();)
            messages.append(MessageIn(rows));
        return messages;
    });
}

Task<std::optional<LocalPendingOutgoingMessage>>
SqliteRealtimeLocalStore::TakeNextOutgoingAsync(std::optional<qint64> conversationId, qint64 after,
                                                QSet<qint64> except) {
    return RunExclusiveAsync([=](Database& database) {
        QByteArray excluded;
        for (const qint64 id : except)
            excluded += (excluded.isEmpty() ? "" : ",") + QByteArray::number(id);
        std::optional<LocalPendingOutgoingMessage> next;
        if (Query row(database,
                      Select(QByteArray(Waiting) +
                             " AND Retryable = 1 AND (?1 IS NULL OR ConversationId = ?1)"
                             " AND CreatedAtUnixMs > ?2 AND ConversationId NOT IN (" +
                             excluded + ") ORDER BY CreatedAtUnixMs LIMIT 1"),
                      conversationId, after);
            row.Next())
            next = MessageIn(row);
        if (next)
            database.Execute("UPDATE PendingOutgoingMessages SET State = ?, LastAttemptUnixMs = ?"
                             " WHERE ClientMessageId = ?",
                             LocalPendingOutgoingState::Sending, UnixMs(), next->ClientMessageId);
        return next;
    });
}

Task<> SqliteRealtimeLocalStore::MarkPendingOutgoingAcceptedAsync(QString clientMessageId,
                                                                  DirectMessageReceived message) {
    return RunExclusiveAsync([=](Database& database) {
        database.Execute("UPDATE PendingOutgoingMessages SET State = ?, Payload = X'', MessageId = ?,"
                         " ConversationSequence = ?, AcceptedAtUnixMs = ?, LastErrorCode = NULL, Retryable = 0"
                         " WHERE ClientMessageId = ?",
                         LocalPendingOutgoingState::Accepted, message.MessageId, message.ConversationSequence,
                         message.ServerTimestampUnixMs, clientMessageId);
    });
}

Task<> SqliteRealtimeLocalStore::MarkPendingOutgoingFailedAsync(QString clientMessageId, QString errorCode,
                                                                bool retryable, int attemptCount) {
    return RunExclusiveAsync([=](Database& database) {
        // Another attempt may have been accepted meanwhile.
        database.Execute("UPDATE PendingOutgoingMessages SET State = ?, LastAttemptUnixMs = ?,"
                         " AttemptCount = ?, LastErrorCode = ?, Retryable = ?"
                         " WHERE ClientMessageId = ? AND State <> ?",
                         LocalPendingOutgoingState::Failed, UnixMs(), attemptCount, errorCode, retryable,
                         clientMessageId, LocalPendingOutgoingState::Accepted);
    });
}

Task<> SqliteRealtimeLocalStore::RetryOutgoingAsync(QString clientMessageId) {
    return RunExclusiveAsync([=](Database& database) {
        database.Execute("UPDATE PendingOutgoingMessages SET State = ?, AttemptCount = 0, Retryable = 1"
                         " WHERE ClientMessageId = ? AND State <> ?",
                         LocalPendingOutgoingState::Pending, clientMessageId, LocalPendingOutgoingState::Accepted);
    });
}

Task<qint64> SqliteRealtimeLocalStore::RemovePendingOutgoingAsync(QString clientMessageId) {
    return RunExclusiveAsync([=](Database& database) {
        qint64 messageId = 0;
        if (Query row(database, "DELETE FROM PendingOutgoingMessages WHERE ClientMessageId = ? RETURNING MessageId",
                      clientMessageId);
            row.Next())
            row.Read(messageId);
        return messageId;
    });
}

Task<> SqliteRealtimeLocalStore::RemoveFailedOutgoingAsync(qint64 conversationId) {
    return RunExclusiveAsync([=](Database& database) {
        database.Execute("DELETE FROM PendingOutgoingMessages WHERE State IN (0, 1, 3) AND ConversationId = ?"
                         " AND (Retryable = 0 OR AttemptCount >= ?)",
                         conversationId, LocalPendingOutgoingMessage::MostRefusals);
    });
}

Task<bool> SqliteRealtimeLocalStore::HasWaitingOutgoingAsync() {
    return RunExclusiveAsync([](Database& database) {
        return Query(database,
                     "SELECT 1 FROM PendingOutgoingMessages WHERE State IN (0, 1, 3) AND Retryable = 1 LIMIT 1")
            .Next();
    });
}

} // namespace Dravelin::Realtime
