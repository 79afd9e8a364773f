#include "realtime/store/StoreRows.h"

#include "core/Time.h"
#include "realtime/state/RealtimeConversationState.h"

namespace Dravelin::Realtime::StoreRows {

qint64 UnixMs() {
    return Time::UtcNow().toMSecsSinceEpoch();
}

qint64 GetMetadata(Database& database, const char* key) {
    QString value;
    if (Query row(database, "SELECT Value FROM LocalMetadata WHERE Key = ?", QString(key)); row.Next())
        row.Read(value);
    return value.toLongLong();
}

void SetMetadata(Database& database, const char* key, qint64 value) {
    database.Execute("INSERT INTO LocalMetadata (Key, Value) VALUES (?, ?)"
                     " ON CONFLICT (Key) DO UPDATE SET Value = excluded.Value",
                     QString(key), QString::number(value));
}

void EnsureConversation(Database& database, qint64 conversationId, bool isUnreadOnly) {
    database.Execute("INSERT OR IGNORE INTO Conversations (ConversationId, UpdatedAtUnixMs, IsArchived)"
                     " VALUES (?, ?, ?)",
                     conversationId, UnixMs(), isUnreadOnly);
}

void PromoteUnreadPlaceholder(Database& database, qint64 conversationId) {
    database.Execute("UPDATE Conversations SET IsArchived = 0"
                     " WHERE ConversationId = ? AND IsArchived = 1 AND ArchivedAtUnixMs IS NULL"
                     " AND ArchivedThroughSequence = 0",
                     conversationId);
}

void SaveUnread(Database& database, qint64 conversationId, std::optional<qint64> count, qint64 revision) {
    if (count && *count >= 0 && revision >= 1)
        database.Execute("UPDATE Conversations SET UnreadCount = ?, UnreadRevision = ?"
                         " WHERE ConversationId = ? AND UnreadRevision <= ?",
                         count, revision, conversationId, revision);
}

void SaveDisplayName(Database& database, qint64 conversationId, const std::optional<QString>& name, qint64 revision) {
    if (name && revision >= 0)
        database.Execute("UPDATE Conversations SET DisplayName = ?, DisplayNameRevision = ?"
                         " WHERE ConversationId = ? AND DisplayNameRevision <= ?",
                         name, revision, conversationId, revision);
}

ConversationStateChangeItem LoadPermissions(Database& database, qint64 conversationId) {
    ConversationStateChangeItem stored{.ChangeType = RealtimeMessageType::ConversationPermissionsChangedReceived,
                                       .ConversationId = conversationId};
    Query row(database,
              "SELECT CanSend, CanRead, PermissionsChangedAtUnixMs, PermissionRevision FROM Conversations"
              " WHERE ConversationId = ?",
              conversationId);
    if (!row.Next())
        throw DatabaseError("There is no such conversation.");
    row.Read(stored.CanSend, stored.CanRead, stored.OccurredAtUnixMs, stored.PermissionRevision);
    return stored;
}

bool SavePermissions(Database& database, const ConversationStateChangeItem& change) {
    EnsureConversation(database, change.ConversationId);
    if (!PermissionOrdering::CanApply(LoadPermissions(database, change.ConversationId), change))
        return false;
    database.Execute("UPDATE Conversations SET CanSend = ?, CanRead = ?, PermissionsChangedAtUnixMs = ?,"
                     " PermissionRevision = ?, UpdatedAtUnixMs = ? WHERE ConversationId = ?",
                     change.CanSend, change.CanRead, change.OccurredAtUnixMs, change.PermissionRevision, UnixMs(),
                     change.ConversationId);
    return true;
}

bool Archive(Database& database, qint64 conversationId, qint64 throughSequence, qint64 atUnixMs) {
    EnsureConversation(database, conversationId);
    const qint64 at = atUnixMs >= 1 ? atUnixMs : UnixMs();
    database.Execute("UPDATE Conversations SET"
                     " IsArchived = CASE WHEN LastMessageSequence <= ?1 THEN 1 ELSE IsArchived END,"
                     " ArchivedAtUnixMs = CASE WHEN LastMessageSequence <= ?1 THEN ?2 ELSE ArchivedAtUnixMs END,"
                     " ArchivedThroughSequence = MAX(ArchivedThroughSequence, ?1), UpdatedAtUnixMs = ?3"
                     " WHERE ConversationId = ?4",
                     throughSequence, at, UnixMs(), conversationId);
    bool isHidden = false;
    if (Query row(database, "SELECT IsArchived FROM Conversations WHERE ConversationId = ?", conversationId);
        row.Next())
        row.Read(isHidden);
    return isHidden;
}

std::optional<int> MessageVersion(Database& database, qint64 messageId) {
    std::optional<int> version;
    if (Query row(database, "SELECT Version FROM Messages WHERE MessageId = ?", messageId); row.Next())
        row.Read(version);
    return version;
}

void SaveMessages(Database& database, const QList<DirectMessageReceived>& messages) {
    for (const DirectMessageReceived& message : messages) {
        const qint64 conversationId = message.ConversationId;
        if (conversationId < 1 || message.MessageId < 1 || message.ConversationSequence < 1)
            continue;
        EnsureConversation(database, conversationId);
        const QByteArray payload = message.DeletedAtUnixMs ? QByteArray() : message.Payload;
        // A service that was restored from a copy gives ids and places out again.
        database.Execute(
            "DELETE FROM Messages WHERE (MessageId = ?1 AND (ConversationId, ConversationSequence) <> (?2, ?3))"
            " OR (ConversationId = ?2 AND ConversationSequence = ?3 AND MessageId <> ?1)",
            message.MessageId, conversationId, message.ConversationSequence);
        // Once deleted a message stays so.
        database.Execute(
            "INSERT INTO Messages (MessageId, ConversationId, ConversationSequence, DeliveryId, SenderUserId,"
            " RecipientUserId, ContentType, Payload, ServerTimestampUnixMs, Version, EditedAtUnixMs, DeletedAtUnixMs,"
            " DeletedByUserId) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"
            " ON CONFLICT (MessageId) DO UPDATE SET DeliveryId = excluded.DeliveryId,"
            " SenderUserId = excluded.SenderUserId, RecipientUserId = excluded.RecipientUserId,"
            " ContentType = excluded.ContentType, Payload = excluded.Payload,"
            " ServerTimestampUnixMs = excluded.ServerTimestampUnixMs, Version = excluded.Version,"
            " EditedAtUnixMs = excluded.EditedAtUnixMs, DeletedAtUnixMs = excluded.DeletedAtUnixMs,"
            " DeletedByUserId = excluded.DeletedByUserId WHERE Version <= excluded.Version"
            " AND (DeletedAtUnixMs IS NULL OR excluded.DeletedAtUnixMs IS NOT NULL)",
            message.MessageId, conversationId, message.ConversationSequence, message.DeliveryId, message.SenderUserId,
            message.RecipientUserId, message.ContentType, payload, message.ServerTimestampUnixMs,
            std::max(message.Version, 1), message.EditedAtUnixMs, message.DeletedAtUnixMs, message.DeletedByUserId);
        SaveUnread(database, conversationId, message.UnreadCount, message.UnreadRevision);
        database.Execute("UPDATE Conversations SET LastMessageSequence = MAX(LastMessageSequence, ?1),"
                         " LastActivityUnixMs = MAX(COALESCE(LastActivityUnixMs, ?2), ?2),"
                         " IsArchived = CASE WHEN ?1 > ArchivedThroughSequence THEN 0 ELSE IsArchived END,"
                         " ArchivedAtUnixMs = CASE WHEN IsArchived = 1 AND ?1 > ArchivedThroughSequence THEN NULL"
                         " ELSE ArchivedAtUnixMs END, UpdatedAtUnixMs = ?3 WHERE ConversationId = ?4",
                         message.ConversationSequence, message.ServerTimestampUnixMs, UnixMs(), conversationId);
    }
}

void DeletePurgedMessages(Database& database, qint64 conversationId, qint64 throughSequence) {
    database.Execute("DELETE FROM Messages WHERE ConversationId = ? AND ConversationSequence <= ?", conversationId,
                     throughSequence);
}

} // namespace Dravelin::Realtime::StoreRows
