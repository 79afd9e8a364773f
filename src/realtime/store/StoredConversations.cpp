#include "realtime/client/RealtimeErrors.h"
#include "realtime/store/SqliteRealtimeLocalStore.h"
#include "realtime/store/StoreRows.h"

// Conversations, and their messages in pages.

namespace Dravelin::Realtime {

using namespace StoreRows;

Task<QList<ConversationSummary>> SqliteRealtimeLocalStore::LoadConversationsAsync(int limit) {
    if (limit < 1)
        limit = m_core->options.DefaultConversationLimit;
    return RunExclusiveAsync([limit](Database& database) {
        QList<ConversationSummary> conversations;
        Query rows(database,
                   "SELECT ConversationId, Type, Status, PeerUserId, LastMessageSequence, LastReadSequence,"
                   " LastActivityUnixMs, CanSend, CanRead, DisplayName, DisplayNameRevision, UnreadCount,"
                   " UnreadRevision, RetentionMode, RetentionDays, PurgedThroughSequence, PurgedBeforeUnixMs,"
                   " PermissionRevision FROM Conversations WHERE IsArchived = 0 AND CanRead = 1"
                   " ORDER BY COALESCE(LastActivityUnixMs, 0) DESC, ConversationId DESC LIMIT ?",
                   limit);
        while (rows.Next()) {
            ConversationSummary& row = conversations.emplace_back();
            rows.Read(row.ConversationId, row.Type, row.Status, row.PeerUserId, row.LastMessageSequence,
                      row.LastReadSequence, row.LastActivityUnixMs, row.CanSend, row.CanRead, row.DisplayName,
                      row.DisplayNameRevision, row.UnreadCount, row.UnreadRevision, row.RetentionMode,
                      row.RetentionDays, row.PurgedThroughSequence, row.PurgedBeforeUnixMs, row.PermissionRevision);
        }
        return conversations;
    });
}

Task<> SqliteRealtimeLocalStore::SaveConversationSummariesAsync(QList<ConversationSummary> conversations) {
    return RunExclusiveAsync([conversations](Database& database) {
        for (const ConversationSummary& summary : conversations) {
            const qint64 id = summary.ConversationId;
            if (id < 1)
                continue;
            EnsureConversation(database, id);
            PromoteUnreadPlaceholder(database, id);
            SaveDisplayName(database, id, summary.DisplayName, summary.DisplayNameRevision);
            SaveUnread(database, id, summary.UnreadCount, summary.UnreadRevision);
            SavePermissions(database, {.ConversationId = id,
                                       .CanSend = summary.CanSend,
                                       .CanRead = summary.CanRead,
                                       .PermissionRevision = summary.PermissionRevision});
            database.Execute("UPDATE Conversations SET PeerUserId = ?, Type = ?, Status = ?, LastActivityUnixMs = ?,"
                             " RetentionMode = ?, RetentionDays = ? WHERE ConversationId = ?",
                             summary.PeerUserId, summary.Type, summary.Status, summary.LastActivityUnixMs,
                             summary.RetentionMode, summary.RetentionDays, id);
            database.Execute("UPDATE Conversations SET LastMessageSequence = MAX(LastMessageSequence, ?1),"
                             " LastReadSequence = MAX(LastReadSequence, ?2),"
                             " PurgedThroughSequence = MAX(PurgedThroughSequence, ?3),"
                             " PurgedBeforeUnixMs = COALESCE(?4, PurgedBeforeUnixMs),"
                             " IsArchived = CASE WHEN ?1 > ArchivedThroughSequence THEN 0 ELSE IsArchived END,"
                             " ArchivedAtUnixMs = CASE WHEN IsArchived = 1 AND ?1 > ArchivedThroughSequence THEN NULL"
                             " ELSE ArchivedAtUnixMs END, UpdatedAtUnixMs = ?5 WHERE ConversationId = ?6",
                             summary.LastMessageSequence, summary.LastReadSequence, summary.PurgedThroughSequence,
                             summary.PurgedBeforeUnixMs, UnixMs(), id);
            DeletePurgedMessages(database, id, summary.PurgedThroughSequence);
        }
    });
}

Task<> SqliteRealtimeLocalStore::SaveUnreadCountAsync(qint64 conversationId, std::optional<qint64> unreadCount,
                                                      qint64 unreadRevision) {
    return RunExclusiveAsync([=](Database& database) {
        EnsureConversation(database, conversationId, true);
        SaveUnread(database, conversationId, unreadCount, unreadRevision);
    });
}

Task<> SqliteRealtimeLocalStore::SaveMessagesAsync(QList<DirectMessageReceived> messages) {
    return RunExclusiveAsync([messages](Database& database) { SaveMessages(database, messages); });
}

Task<ConversationHistoryResult>
SqliteRealtimeLocalStore::LoadHistoryAsync(qint64 conversationId, std::optional<qint64> beforeSequence, int limit) {
    if (limit < 1)
        limit = m_core->options.DefaultHistoryLimit;
    return RunExclusiveAsync([=](Database& database) {
        ConversationHistoryResult page{.ConversationId = conversationId};
        bool canRead = true;
        qint64 archivedThrough = 0;
        if (Query row(database,
                      "SELECT LastMessageSequence, LastReadSequence, OldestAvailableSequence, PurgedThroughSequence,"
                      " PurgedBeforeUnixMs, DisplayName, DisplayNameRevision, UnreadCount, UnreadRevision, CanRead,"
                      " ArchivedThroughSequence FROM Conversations WHERE ConversationId = ?",
                      conversationId);
            row.Next())
            row.Read(page.LastMessageSequence, page.LastReadSequence, page.OldestAvailableSequence,
                     page.PurgedThroughSequence, page.PurgedBeforeUnixMs, page.DisplayName, page.DisplayNameRevision,
                     page.UnreadCount, page.UnreadRevision, canRead, archivedThrough);
        if (!canRead)
            throw RealtimeProtocolErrorException(
                {.Code = ErrorCodes::ConversationNotAllowed, .Message = "Conversation is not readable by this user."});
        Query rows(database,
                   "SELECT MessageId, ConversationId, ConversationSequence, DeliveryId, SenderUserId, RecipientUserId,"
                   " ContentType, Payload, ServerTimestampUnixMs, Version, EditedAtUnixMs, DeletedAtUnixMs,"
                   " DeletedByUserId FROM Messages WHERE ConversationId = ? AND ConversationSequence > ?"
                   " AND ConversationSequence < ? ORDER BY ConversationSequence DESC, MessageId DESC LIMIT ?",
                   conversationId, std::max(page.PurgedThroughSequence, archivedThrough),
                   beforeSequence.value_or(std::numeric_limits<qint64>::max()), limit);
        while (rows.Next()) {
            DirectMessageReceived& message = page.Messages.emplace_back();
            rows.Read(message.MessageId, message.ConversationId, message.ConversationSequence, message.DeliveryId,
                      message.SenderUserId, message.RecipientUserId, message.ContentType, message.Payload,
                      message.ServerTimestampUnixMs, message.Version, message.EditedAtUnixMs, message.DeletedAtUnixMs,
                      message.DeletedByUserId);
        }
        std::ranges::reverse(page.Messages);
        page.HasMore = page.Messages.size() == limit;
        return page;
    });
}

Task<> SqliteRealtimeLocalStore::SaveHistoryAsync(ConversationHistoryResult history, bool replaces,
                                                  qint64 latestAvailableChangeId) {
    return RunExclusiveAsync([=](Database& database) {
        const qint64 id = history.ConversationId;
        EnsureConversation(database, id);
        PromoteUnreadPlaceholder(database, id);
        SaveDisplayName(database, id, history.DisplayName, history.DisplayNameRevision);

        qint64 top = history.LastMessageSequence;
        for (const DirectMessageReceived& message : history.Messages)
            top = std::max(top, message.ConversationSequence);
        bool isHidden = false;
        if (Query row(database,
                      "SELECT ArchivedThroughSequence >= ?1 AND (IsArchived OR ArchivedThroughSequence > 0"
                      " OR LastMessageSequence >= 1) FROM Conversations WHERE ConversationId = ?2",
                      top, id);
            row.Next())
            row.Read(isHidden);
        if (isHidden)
            return;

        if (replaces) {
            database.Execute("CREATE TEMP TABLE HistorySnapshotMessageIds (MessageId INTEGER PRIMARY KEY)");
            for (const DirectMessageReceived& message : history.Messages)
                database.Execute("INSERT OR IGNORE INTO HistorySnapshotMessageIds VALUES (?)", message.MessageId);
            database.Execute("DELETE FROM Messages WHERE ConversationId = ? AND ConversationSequence <= ?"
                             " AND MessageId NOT IN (SELECT MessageId FROM HistorySnapshotMessageIds)",
                             id, top);
            database.Execute("DROP TABLE HistorySnapshotMessageIds");
        }
        SaveMessages(database, history.Messages);
        SaveUnread(database, id, history.UnreadCount, history.UnreadRevision);
        database.Execute("UPDATE Conversations SET LastMessageSequence = MAX(LastMessageSequence, ?),"
                         " LastReadSequence = MAX(LastReadSequence, ?),"
                         " LastAppliedChangeId = CASE WHEN ? THEN ? ELSE MAX(LastAppliedChangeId, ?) END,"
                         " OldestAvailableSequence = ?, PurgedThroughSequence = MAX(PurgedThroughSequence, ?),"
                         " PurgedBeforeUnixMs = COALESCE(?, PurgedBeforeUnixMs), RequiresHistoryReload = 0,"
                         " UpdatedAtUnixMs = ? WHERE ConversationId = ?",
                         history.LastMessageSequence, history.LastReadSequence, replaces, latestAvailableChangeId,
                         latestAvailableChangeId, history.OldestAvailableSequence, history.PurgedThroughSequence,
                         history.PurgedBeforeUnixMs, UnixMs(), id);
        DeletePurgedMessages(database, id, history.PurgedThroughSequence);
    });
}

} // namespace Dravelin::Realtime
