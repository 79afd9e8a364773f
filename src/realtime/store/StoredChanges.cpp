#include "realtime/store/SqliteRealtimeLocalStore.h"
#include "realtime/store/StoreRows.h"

// The two logs of changes, and how far each was followed.

namespace Dravelin::Realtime {

using namespace StoreRows;

namespace {

void ApplyReadReceipt(Database& database, const ReadReceiptReceived& receipt,
                      const std::function<void(Database&, const ReadReceiptReceived&)>& savePeerRead) {
    EnsureConversation(database, receipt.ConversationId);
    SaveUnread(database, receipt.ConversationId, receipt.UnreadCount, receipt.UnreadRevision);
    if (const qint64 owner = GetMetadata(database, OwnerKey); owner >= 1 && owner != receipt.ReaderUserId) {
        if (savePeerRead)
            savePeerRead(database, receipt);
        return;
    }
    database.Execute("UPDATE Conversations SET LastReadSequence = MAX(LastReadSequence, ?), UpdatedAtUnixMs = ?"
                     " WHERE ConversationId = ?",
                     receipt.UpToSequence, receipt.ReadAtUnixMs, receipt.ConversationId);
}

/// False when the message is not here; so with a deletion.
bool ApplyEdit(Database& database, const MessageEditedReceived& edit) {
    database.Execute("UPDATE Messages SET ContentType = ?, Payload = ?, Version = ?, EditedAtUnixMs = ?"
                     " WHERE MessageId = ? AND Version <= ? AND DeletedAtUnixMs IS NULL",
                     edit.ContentType, edit.Payload, edit.Version, edit.EditedAtUnixMs, edit.MessageId, edit.Version);
    return MessageVersion(database, edit.MessageId).has_value();
}

bool ApplyDelete(Database& database, const MessageDeletedReceived& deletion) {
    EnsureConversation(database, deletion.ConversationId);
    SaveUnread(database, deletion.ConversationId, deletion.UnreadCount, deletion.UnreadRevision);
    database.Execute("UPDATE Messages SET Payload = X'', Version = ?, DeletedAtUnixMs = ?, DeletedByUserId = ?"
                     " WHERE MessageId = ? AND Version <= ?",
                     deletion.Version, deletion.DeletedAtUnixMs, deletion.DeletedByUserId, deletion.MessageId,
                     deletion.Version);
    return MessageVersion(database, deletion.MessageId).has_value();
}

qint64 ChangeCursor(Database& database, qint64 conversationId) {
    qint64 cursor = 0;
    if (Query row(database, "SELECT LastAppliedChangeId FROM Conversations WHERE ConversationId = ?", conversationId);
        row.Next())
        row.Read(cursor);
    return cursor;
}

} // namespace

Task<qint64> SqliteRealtimeLocalStore::LoadConversationChangeCursorAsync(qint64 conversationId) {
    return RunExclusiveAsync([=](Database& database) { return ChangeCursor(database, conversationId); });
}

Task<> SqliteRealtimeLocalStore::ApplyLiveChangeAsync(ConversationChangeItem change) {
    return RunExclusiveAsync([change](Database& database) {
        if (change.MessageEdited)
            ApplyEdit(database, *change.MessageEdited);
        if (change.MessageDeleted)
            ApplyDelete(database, *change.MessageDeleted);
    });
}

Task<> SqliteRealtimeLocalStore::ApplyConversationChangesAsync(ConversationChangesResult changes) {
    return RunExclusiveAsync([changes, savePeerRead = m_core->options.SavePeerRead](Database& database) {
        const qint64 id = changes.ConversationId;
        EnsureConversation(database, id);
        SaveUnread(database, id, changes.UnreadCount, changes.UnreadRevision);
        qint64 cursor = ChangeCursor(database, id);
        bool isComplete = !changes.IsCursorStale;
        if (!changes.IsCursorStale) {
            for (const ConversationChangeItem& change : changes.Changes) {
                if (change.ChangeId <= cursor)
                    continue;
                cursor = change.ChangeId;
                switch (change.ChangeType) {
                case RealtimeMessageType::ReadReceiptReceived:
                    if (change.ReadReceipt)
                        ApplyReadReceipt(database, *change.ReadReceipt, savePeerRead);
                    isComplete &= change.ReadReceipt.has_value();
                    break;
                case RealtimeMessageType::MessageEditedReceived:
                    isComplete &= change.MessageEdited && ApplyEdit(database, *change.MessageEdited);
                    break;
                case RealtimeMessageType::MessageDeletedReceived:
                    isComplete &= change.MessageDeleted && ApplyDelete(database, *change.MessageDeleted);
                    break;
                default: break;
                }
            }
            cursor = std::max(cursor, changes.LastChangeId);
        }
        database.Execute("UPDATE Conversations SET LastAppliedChangeId = ?, RequiresHistoryReload = ?,"
                         " UpdatedAtUnixMs = ? WHERE ConversationId = ?",
                         cursor, !isComplete, UnixMs(), id);
    });
}

Task<qint64> SqliteRealtimeLocalStore::LoadConversationStateChangeCursorAsync() {
    return RunExclusiveAsync([](Database& database) { return GetMetadata(database, StateChangeCursorKey); });
}

Task<> SqliteRealtimeLocalStore::ResetConversationStateChangeCursorAsync() {
    return RunExclusiveAsync([](Database& database) { SetMetadata(database, StateChangeCursorKey, 0); });
}

Task<ConversationStateChangesApplyResult>
SqliteRealtimeLocalStore::ApplyConversationStateChangesAsync(ConversationStateChangesResult changes) {
    return RunExclusiveAsync([changes](Database& database) {
        ConversationStateChangesApplyResult result{.IsCursorStale = changes.IsCursorStale};
        qint64& cursor = result.LastAppliedStateChangeId = GetMetadata(database, StateChangeCursorKey);
        for (const ConversationStateChangeItem& change :
             changes.IsCursorStale ? QList<ConversationStateChangeItem>() : changes.Changes) {
            const bool isPermission = change.ChangeType == RealtimeMessageType::ConversationPermissionsChangedReceived;
            const bool isSnapshot = isPermission && change.StateChangeId == 0;
            if (change.StateChangeId <= cursor && !isSnapshot) {
                ++result.IgnoredCount;
                continue;
            }
            if (isPermission) {
                if (SavePermissions(database, change))
                    result.PermissionChanges.append(change);
                result.EffectivePermissions.append(LoadPermissions(database, change.ConversationId));
            } else if (change.ChangeType == RealtimeMessageType::ConversationArchivedReceived) {
                const qint64 id = change.ConversationId;
                if (Archive(database, id, change.ArchivedThroughSequence, change.OccurredAtUnixMs) &&
                    !result.ArchivedConversationIds.contains(id))
                    result.ArchivedConversationIds.append(id);
            }
            const bool isKnown = isPermission || change.ChangeType == RealtimeMessageType::ConversationArchivedReceived;
            ++(isKnown ? result.AppliedCount : result.IgnoredCount);
            cursor = std::max(cursor, change.StateChangeId);
        }
        SetMetadata(database, StateChangeCursorKey, cursor);
        return result;
    });
}

Task<> SqliteRealtimeLocalStore::ArchiveConversationAsync(qint64 conversationId, qint64 archivedThroughSequence,
                                                          qint64 archivedAtUnixMs) {
    return RunExclusiveAsync(
        [=](Database& database) { Archive(database, conversationId, archivedThroughSequence, archivedAtUnixMs); });
}

Task<QMap<qint64, qint64>> SqliteRealtimeLocalStore::LoadArchiveBoundariesAsync() {
    return RunExclusiveAsync([](Database& database) {
        QMap<qint64, qint64> boundaries;
        for (Query rows(database, "SELECT ConversationId, ArchivedThroughSequence FROM Conversations"
                                  " WHERE ArchivedAtUnixMs IS NOT NULL OR ArchivedThroughSequence > 0");
             rows.Next();) {
            qint64 id = 0;
            qint64 boundary = 0;
            rows.Read(id, boundary);
            boundaries[id] = boundary;
        }
        return boundaries;
    });
}

} // namespace Dravelin::Realtime
