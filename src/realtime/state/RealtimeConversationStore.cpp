#include "realtime/state/RealtimeConversationStore.h"

namespace Dravelin::Realtime {

QList<qint64> RealtimeConversationStore::ConversationIds() const {
    QList<qint64> ids;
    for (const auto& [id, state] : m_conversations)
        ids.append(id);
    return ids;
}

RealtimeConversationState* RealtimeConversationStore::Find(qint64 conversationId) {
    const auto found = m_conversations.find(conversationId);
    return found != m_conversations.end() ? &found->second : nullptr;
}

RealtimeConversationState& RealtimeConversationStore::GetOrCreateConversation(qint64 conversationId) {
    if (conversationId < 1)
        throw std::out_of_range("conversationId");
    const auto [place, isNew] = m_conversations.try_emplace(conversationId, conversationId);
    RealtimeConversationState& state = place->second;
    if (!isNew)
        return state;
    const Unread unread = m_unread.value(conversationId);
    state.ApplyUnread(unread.count, unread.revision);
    const Name name = m_names.value(conversationId);
    state.ApplyDisplayName(name.text, name.revision);
    state.ApplyArchive(m_archivedThrough.value(conversationId));
    if (const auto permissions = PermissionsOf(conversationId))
        state.ApplyPermissions(*permissions);
    return state;
}

std::optional<ConversationStateChangeItem> RealtimeConversationStore::PermissionsOf(qint64 conversationId) const {
    const auto found = m_permissions.constFind(conversationId);
    return found != m_permissions.constEnd() ? std::optional(*found) : std::nullopt;
}

std::pair<std::optional<QString>, qint64>
RealtimeConversationStore::TryGetConversationDisplayName(qint64 conversationId) const {
    const Name name = m_names.value(conversationId);
    return {name.text, name.revision};
}

bool RealtimeConversationStore::IsConversationArchived(qint64 conversationId) {
    const auto boundary = m_archivedThrough.constFind(conversationId);
    const RealtimeConversationState* state = Find(conversationId);
    return boundary != m_archivedThrough.constEnd() && (!state || *boundary >= state->LastMessageSequence);
}

void RealtimeConversationStore::Clear() {
    m_conversations.clear();
    m_unread.clear();
    m_names.clear();
    m_permissions.clear();
    m_archivedThrough.clear();
    ++m_permissionGeneration;
}

void RealtimeConversationStore::ApplyConversationUnread(qint64 conversationId, std::optional<qint64> count,
                                                        qint64 revision) {
    if (!count || *count < 0 || revision < 1 || revision < m_unread.value(conversationId).revision)
        return;
    m_unread[conversationId] = {*count, revision};
    if (RealtimeConversationState* state = Find(conversationId))
        state->ApplyUnread(count, revision);
}

bool RealtimeConversationStore::ApplyConversationDisplayName(qint64 conversationId, const std::optional<QString>& name,
                                                             qint64 revision) {
    if (!name || revision < m_names.value(conversationId).revision)
        return false;
    m_names[conversationId] = {name, revision};
    if (RealtimeConversationState* state = Find(conversationId))
        state->ApplyDisplayName(name, revision);
    return true;
}

bool RealtimeConversationStore::ApplyConversationPermissions(const ConversationStateChangeItem& change) {
    const auto current = PermissionsOf(change.ConversationId);
    if (current && !PermissionOrdering::CanApply(*current, change))
        return false;
    if (!current || current->CanSend != change.CanSend || current->CanRead != change.CanRead ||
        current->PermissionRevision != change.PermissionRevision)
        ++m_permissionGeneration;
    ConversationStateChangeItem& kept = m_permissions[change.ConversationId] = change;
    kept.ArchivedThroughSequence = 0;
    if (RealtimeConversationState* state = Find(change.ConversationId))
        state->ApplyPermissions(change);
    return true;
}

bool RealtimeConversationStore::ApplyConversationArchive(qint64 conversationId, qint64 archivedThroughSequence) {
    if (conversationId < 1 || archivedThroughSequence < 0)
        throw std::out_of_range(conversationId < 1 ? "conversationId" : "archivedThroughSequence");
    qint64& boundary = m_archivedThrough[conversationId];
    boundary = std::max(boundary, archivedThroughSequence);
    RealtimeConversationState* state = Find(conversationId);
    if (!state)
        return true;
    // One that was opened again since then stays.
    const bool isNews = boundary > state->ArchivedThroughSequence;
    state->ApplyArchive(boundary);
    if (boundary < state->LastMessageSequence)
        return false;
    if (isNews)
        RemoveConversation(conversationId);
    return true;
}

void RealtimeConversationStore::ApplyConversationSummary(ConversationSummary& summary) {
    RealtimeConversationState& state = GetOrCreateConversation(summary.ConversationId);
    ApplyConversationUnread(summary.ConversationId, summary.UnreadCount, summary.UnreadRevision);
    ApplyConversationDisplayName(summary.ConversationId, summary.DisplayName, summary.DisplayNameRevision);
    ApplyConversationPermissions(PermissionsIn(summary));
    state.ApplyHistoryMetadata({.LastMessageSequence = summary.LastMessageSequence,
                                .LastReadSequence = summary.LastReadSequence,
                                .PurgedThroughSequence = summary.PurgedThroughSequence,
                                .PurgedBeforeUnixMs = summary.PurgedBeforeUnixMs});

    summary.DisplayName = state.DisplayName;
    summary.DisplayNameRevision = state.DisplayNameRevision;
    const ConversationStateChangeItem permissions = m_permissions.value(summary.ConversationId);
    summary.CanSend = permissions.CanSend;
    summary.CanRead = permissions.CanRead;
    summary.PermissionRevision = permissions.PermissionRevision;
}

RealtimeConversationState& RealtimeConversationStore::ApplyDirectMessage(const DirectMessageReceived& message) {
    RealtimeConversationState& state = GetOrCreateConversation(message.ConversationId);
    ApplyConversationUnread(message.ConversationId, message.UnreadCount, message.UnreadRevision);
    // An older one than those here, offered late or accepted once more, comes when it is loaded. Alone it would leave a
    // gap.
    const qint64 sequence = message.ConversationSequence;
    if (!(sequence < state.OldestSequence() && sequence <= state.WholeThrough()))
        state.UpsertMessage(message);
    return state;
}

RealtimeConversationState& RealtimeConversationStore::MergeHistory(const ConversationHistoryResult& history) {
    RealtimeConversationState& state = GetOrCreateConversation(history.ConversationId);
    ApplyConversationDisplayName(history.ConversationId, history.DisplayName, history.DisplayNameRevision);
    ApplyConversationUnread(history.ConversationId, history.UnreadCount, history.UnreadRevision);
    for (const DirectMessageReceived& message : history.Messages)
        state.UpsertMessage(message);
    state.ApplyHistoryMetadata(history);
    return state;
}

RealtimeConversationState&
RealtimeConversationStore::ReplaceHistoryAfterStaleCursor(const ConversationHistoryResult& history,
                                                          qint64 latestAvailableChangeId) {
    RealtimeConversationState& state = GetOrCreateConversation(history.ConversationId);
    ApplyConversationDisplayName(history.ConversationId, history.DisplayName, history.DisplayNameRevision);
    ApplyConversationUnread(history.ConversationId, history.UnreadCount, history.UnreadRevision);
    qint64 top = history.LastMessageSequence;
    QHash<qint64, qint64> places;
    for (const DirectMessageReceived& message : history.Messages) {
        top = std::max(top, message.ConversationSequence);
        places[message.MessageId] = message.ConversationSequence;
    }
    if (m_archivedThrough.contains(history.ConversationId) && IsHidden(history.ConversationId, top))
        return state;

    // A page may come in later than a newer message, or a newer edit of one of its own.
    const QList<RealtimeCachedMessage> known = state.Messages();
    state.ClearMessages();
    for (const RealtimeCachedMessage& message : known) {
        if (message.ConversationSequence > top || places.value(message.MessageId) == message.ConversationSequence)
            state.UpsertMessage(message);
    }
    for (const DirectMessageReceived& message : history.Messages)
        state.UpsertMessage(message);
    state.ApplyHistoryMetadata(history);
    state.LastAppliedChangeId = latestAvailableChangeId;
    state.RequiresHistoryReload = false;
    return state;
}

ConversationChangesApplyResult
RealtimeConversationStore::ApplyConversationChanges(const ConversationChangesResult& changes) {
    RealtimeConversationState& state = GetOrCreateConversation(changes.ConversationId);
    ApplyConversationUnread(changes.ConversationId, changes.UnreadCount, changes.UnreadRevision);
    ConversationChangesApplyResult result{.ConversationId = changes.ConversationId,
                                          .IsCursorStale = changes.IsCursorStale};
    state.RequiresHistoryReload |= changes.IsCursorStale;
    if (!changes.IsCursorStale) {
        for (const ConversationChangeItem& change : changes.Changes) {
            if (change.ChangeId <= state.LastAppliedChangeId) {
                ++result.IgnoredCount;
                continue;
            }
            result.AppliedCount += ApplyChange(change, result);
            state.LastAppliedChangeId = change.ChangeId;
        }
        state.LastAppliedChangeId = std::max(state.LastAppliedChangeId, changes.LastChangeId);
    }
    result.RequiresHistoryReload = state.RequiresHistoryReload;
    result.LastAppliedChangeId = state.LastAppliedChangeId;
    return result;
}

bool RealtimeConversationStore::ApplyChange(const ConversationChangeItem& change,
                                            ConversationChangesApplyResult& result) {
    bool isApplied = true;
    if (change.ChangeType == RealtimeMessageType::ReadReceiptReceived && change.ReadReceipt) {
        ApplyReadReceipt(*change.ReadReceipt);
    } else if (change.ChangeType == RealtimeMessageType::MessageDeletedReceived && change.MessageDeleted) {
        isApplied = ApplyMessageDeleted(*change.MessageDeleted);
    } else if (change.ChangeType == RealtimeMessageType::MessageEditedReceived && change.MessageEdited) {
        isApplied = ApplyMessageEdited(*change.MessageEdited);
    } else {
        ++result.IgnoredCount;
        return false;
    }
    result.MissingMessageChangeCount += !isApplied;
    return isApplied;
}

bool RealtimeConversationStore::IsHidden(qint64 conversationId, qint64 sequence) const {
    const auto boundary = m_archivedThrough.constFind(conversationId);
    return boundary != m_archivedThrough.constEnd() && *boundary >= sequence;
}

bool RealtimeConversationStore::ApplyMessageEdited(const MessageEditedReceived& edit) {
    RealtimeConversationState& state = GetOrCreateConversation(edit.ConversationId);
    if (IsHidden(edit.ConversationId, edit.ConversationSequence))
        return true;
    RealtimeCachedMessage* message = state.FindToChange(edit.MessageId, edit.ConversationSequence);
    return message && message->ApplyEdit(edit);
}

bool RealtimeConversationStore::ApplyMessageDeleted(const MessageDeletedReceived& deletion) {
    RealtimeConversationState& state = GetOrCreateConversation(deletion.ConversationId);
    ApplyConversationUnread(deletion.ConversationId, deletion.UnreadCount, deletion.UnreadRevision);
    if (IsHidden(deletion.ConversationId, deletion.ConversationSequence))
        return true;
    RealtimeCachedMessage* message = state.FindToChange(deletion.MessageId, deletion.ConversationSequence);
    return message && message->ApplyDelete(deletion);
}

void RealtimeConversationStore::ApplyReadReceipt(const ReadReceiptReceived& receipt) {
    RealtimeConversationState& state = GetOrCreateConversation(receipt.ConversationId);
    ApplyConversationUnread(receipt.ConversationId, receipt.UnreadCount, receipt.UnreadRevision);
    if (CurrentUserId == 0 || CurrentUserId == receipt.ReaderUserId)
        state.LastReadSequence = std::max(state.LastReadSequence, receipt.UpToSequence);
}

} // namespace Dravelin::Realtime
