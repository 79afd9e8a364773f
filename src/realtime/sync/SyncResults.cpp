#include "realtime/sync/SyncResults.h"

namespace Dravelin::Realtime {

void RealtimeSyncOptions::Validate() {
    const auto clamp = [](int most, std::initializer_list<int*> limits) {
        for (int* limit : limits)
            *limit = std::clamp(*limit, 1, most);
    };
    clamp(100, {&ConversationListLimit, &MaxConversationListPages, &MaxPendingPages, &MaxConversationChangesPages,
                &MaxConversationStateChangesPages});
    clamp(200, {&OfflineOutgoingRetryLimit});
    clamp(500, {&PendingLimit, &ConversationChangesLimit, &ConversationStateChangesLimit, &HistoryReloadLimit});
}

void OfflineOutgoingRetryResult::AddAccepted(const DirectSendAccepted& accepted, const DirectMessageReceived& message) {
    Accepted.append(accepted);
    AcceptedMessages.append(message);
    if (!AffectedConversationIds.contains(message.ConversationId))
        AffectedConversationIds.append(message.ConversationId);
}

void RealtimeSyncResult::AddAffectedConversation(qint64 conversationId) {
    if (conversationId >= 1 && !AffectedConversationIds.contains(conversationId))
        AffectedConversationIds.append(conversationId);
}

void RealtimeSyncResult::AddArchivedConversation(qint64 conversationId) {
    if (conversationId >= 1 && !ArchivedConversationIds.contains(conversationId))
        ArchivedConversationIds.append(conversationId);
    AddAffectedConversation(conversationId);
}

void RealtimeSyncResult::AddConversationResult(const ConversationSyncResult& result) {
    ConversationResults.append(result);
    AddAffectedConversation(result.ConversationId);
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
