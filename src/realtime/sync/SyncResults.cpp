#include "realtime/sync/SyncResults.h"

namespace Dravelin::Realtime {

void RealtimeSyncResult::AddAffectedConversation(qint64 conversationId) {
    if (conversationId >= 1 && !AffectedConversationIds.contains(conversationId))
        AffectedConversationIds.append(conversationId);
}

void RealtimeSyncResult::AddArchivedConversation(qint64 conversationId) {
    if (conversationId >= 1 && !ArchivedConversationIds.contains(conversationId))
        ArchivedConversationIds.append(conversationId);
    AddAffectedConversation(conversationId);
}

void RealtimeSyncResult::AddPermissionChange(const ConversationStateChangeItem& change) {
    PermissionChanges.append(change);
    for (ConversationSummary& summary : ConversationSummaries) {
        if (summary.ConversationId != change.ConversationId)
            continue;
        summary.CanSend = change.CanSend;
        summary.CanRead = change.CanRead;
    }
}

} // namespace Dravelin::Realtime
