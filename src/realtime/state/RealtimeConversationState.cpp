#include "realtime/state/RealtimeConversationState.h"

namespace Dravelin::Realtime {
namespace {

void Raise(qint64& value, qint64 to) {
    value = std::max(value, to);
}

} // namespace

bool PermissionOrdering::CanApply(qint64 currentRevision, qint64 currentTime, qint64 revision, qint64 time) {
    return currentRevision > 0 || revision > 0 ? revision > 0 && revision >= currentRevision : time >= currentTime;
}

bool PermissionOrdering::CanApply(const ConversationStateChangeItem& current,
                                  const ConversationStateChangeItem& change) {
    return CanApply(current.PermissionRevision, current.OccurredAtUnixMs, change.PermissionRevision,
                    change.OccurredAtUnixMs);
}

ConversationStateChangeItem PermissionsIn(const ConversationSummary& summary) {
    return {.ChangeType = RealtimeMessageType::ConversationPermissionsChangedReceived,
            .ConversationId = summary.ConversationId,
            .CanSend = summary.CanSend,
            .CanRead = summary.CanRead,
            .PermissionRevision = summary.PermissionRevision};
}

RealtimeCachedMessage::RealtimeCachedMessage(const DirectMessageReceived& message) : DirectMessageReceived(message) {
    if (IsDeleted())
        Payload.clear();
}

bool RealtimeCachedMessage::MergeFrom(const DirectMessageReceived& message) {
    if (message.Version < Version)
        return false;
    if (IsDeleted() && !message.DeletedAtUnixMs) {
        if (message.DeliveryId > 0)
            DeliveryId = message.DeliveryId;
        return false;
    }
    *this = RealtimeCachedMessage(message);
    return true;
}

bool RealtimeCachedMessage::ApplyEdit(const MessageEditedReceived& edit) {
    if (IsDeleted() || edit.Version < Version)
        return false;
    ContentType = edit.ContentType;
    Payload = edit.Payload;
    Version = edit.Version;
    EditedAtUnixMs = edit.EditedAtUnixMs;
    return true;
}

bool RealtimeCachedMessage::ApplyDelete(const MessageDeletedReceived& deletion) {
    if (deletion.Version < Version)
        return false;
    Version = deletion.Version;
    DeletedAtUnixMs = deletion.DeletedAtUnixMs;
    DeletedByUserId = deletion.DeletedByUserId;
    Payload.clear();
    return true;
}

QList<RealtimeCachedMessage> RealtimeConversationState::Messages() const {
    QList<RealtimeCachedMessage> messages;
    messages.reserve(qsizetype(m_messages.size()));
    for (const auto& [sequence, message] : m_messages)
        messages.append(message);
    return messages;
}

qint64 RealtimeConversationState::WholeThrough() {
    // The next look goes on from there.
    Raise(m_settledThrough, std::max(PurgedThroughSequence, ArchivedThroughSequence));
    while (m_messages.contains(m_settledThrough + 1))
        ++m_settledThrough;
    return m_settledThrough;
}

RealtimeCachedMessage* RealtimeConversationState::Find(qint64 messageId) {
    const auto sequence = m_sequences.constFind(messageId);
    return sequence != m_sequences.constEnd() ? &m_messages.at(*sequence) : nullptr;
}

RealtimeCachedMessage* RealtimeConversationState::FindToChange(qint64 messageId, qint64 sequence) {
    RealtimeCachedMessage* message = Find(messageId);
    const bool isOlder = sequence < OldestSequence();
    RequiresHistoryReload |= !message && !isOlder;
    return message;
}

void RealtimeConversationState::ApplyDisplayName(const std::optional<QString>& name, qint64 revision) {
    if (!name || revision < DisplayNameRevision)
        return;
    DisplayName = name;
    DisplayNameRevision = revision;
}

void RealtimeConversationState::ApplyUnread(std::optional<qint64> count, qint64 revision) {
    if (!count || *count < 0 || revision < 1 || revision < m_unreadRevision)
        return;
    m_unread = count;
    m_unreadRevision = revision;
}

void RealtimeConversationState::ApplyPermissions(const ConversationStateChangeItem& change) {
    if (!PermissionOrdering::CanApply(m_permissionRevision, m_permissionsChangedAt, change.PermissionRevision,
                                      change.OccurredAtUnixMs))
        return;
    m_permissionRevision = change.PermissionRevision;
    Raise(m_permissionsChangedAt, change.OccurredAtUnixMs);
    CanSend = change.CanSend;
    CanRead = change.CanRead;
    if (CanRead)
        return;
    RequiresHistoryReload |= MessageCount() > 0;
    ClearMessages();
}

void RealtimeConversationState::UpsertMessage(const DirectMessageReceived& message) {
    const qint64 sequence = message.ConversationSequence;
    if (!CanRead || sequence <= PurgedThroughSequence || sequence <= ArchivedThroughSequence)
        return;
    const auto here = m_messages.find(sequence);
    if (here != m_messages.end() && here->second.MessageId == message.MessageId) {
        here->second.MergeFrom(message);
    } else {
        // A service that was restored from a copy gives ids and places out again.
        if (here != m_messages.end())
            m_sequences.remove(here->second.MessageId);
        m_messages.erase(m_sequences.value(message.MessageId));
        m_sequences[message.MessageId] = sequence;
        m_messages.insert_or_assign(sequence, RealtimeCachedMessage(message));
    }
    Raise(LastMessageSequence, sequence);
}

void RealtimeConversationState::ApplyArchive(qint64 throughSequence) {
    Raise(ArchivedThroughSequence, throughSequence);
    PruneMessagesAtOrBefore(ArchivedThroughSequence);
}

void RealtimeConversationState::PruneMessagesAtOrBefore(qint64 sequence) {
    while (!m_messages.empty() && m_messages.begin()->first <= sequence) {
        m_sequences.remove(m_messages.begin()->second.MessageId);
        m_messages.erase(m_messages.begin());
    }
}

void RealtimeConversationState::ApplyHistoryMetadata(const ConversationHistoryResult& history) {
    Raise(LastMessageSequence, history.LastMessageSequence);
    Raise(LastReadSequence, history.LastReadSequence);
    ApplyDisplayName(history.DisplayName, history.DisplayNameRevision);
    OldestAvailableSequence = history.OldestAvailableSequence;
    Raise(PurgedThroughSequence, history.PurgedThroughSequence);
    PruneMessagesAtOrBefore(PurgedThroughSequence);
    if (history.PurgedBeforeUnixMs)
        PurgedBeforeUnixMs = history.PurgedBeforeUnixMs;
}

void RealtimeConversationState::KeepNewest(qsizetype count) {
    if (MessageCount() > count)
        PruneMessagesAtOrBefore(std::prev(m_messages.end(), count + 1)->first);
}

void RealtimeConversationState::ClearMessages() {
    m_messages.clear();
    m_sequences.clear();
    m_settledThrough = 0;
}

} // namespace Dravelin::Realtime
