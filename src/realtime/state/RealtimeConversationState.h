#pragma once

#include "realtime/protocol/Contracts.h"

#include <QHash>

#include <map>

namespace Dravelin::Realtime {

/// Who may send and read in a conversation. The later of two permissions is that of the higher revision, or, where
/// neither has one, of the later time. Of equal ones, the one that came last counts.
namespace PermissionOrdering {
bool CanApply(qint64 currentRevision, qint64 currentTime, qint64 revision, qint64 time);
bool CanApply(const ConversationStateChangeItem& current, const ConversationStateChangeItem& change);
} // namespace PermissionOrdering

ConversationStateChangeItem PermissionsIn(const ConversationSummary& summary);

/// A message as the client last saw it. What is older than it changes nothing, and once deleted it stays so.
struct RealtimeCachedMessage : DirectMessageReceived {
    explicit RealtimeCachedMessage(const DirectMessageReceived& message);

    bool IsDeleted() const { return DeletedAtUnixMs.has_value(); }

    // Each answers whether it took effect.
    bool MergeFrom(const DirectMessageReceived& message);
    bool ApplyEdit(const MessageEditedReceived& edit);
    bool ApplyDelete(const MessageDeletedReceived& deletion);
};

/// One conversation in memory. Revisions, sequences and cursors only move forward, unless an operation says otherwise.
class RealtimeConversationState {
public:
    explicit RealtimeConversationState(qint64 conversationId) : ConversationId(conversationId) {}

    const qint64 ConversationId;
    std::optional<QString> DisplayName;
    qint64 DisplayNameRevision = 0;
    qint64 LastMessageSequence = 0;
    /// How far the user has read.
    qint64 LastReadSequence = 0;
    /// What the service still keeps.
    std::optional<qint64> OldestAvailableSequence;
    qint64 PurgedThroughSequence = 0;
    std::optional<qint64> PurgedBeforeUnixMs;
    /// The messages up to this one are hidden.
    qint64 ArchivedThroughSequence = 0;
    /// How far the log of this conversation's changes was followed.
    qint64 LastAppliedChangeId = 0;
    /// The messages here cannot be trusted.
    bool RequiresHistoryReload = false;
    bool CanSend = true;
    bool CanRead = true;

    /// 0 for whoever may not read; none when it is not known.
    std::optional<qint64> UnreadCount() const { return CanRead ? m_unread : 0; }
    /// The count as it is to be stored, also for whoever may not read at the moment, and its revision.
    std::pair<std::optional<qint64>, qint64> CaptureUnreadSnapshot() const { return {m_unread, m_unreadRevision}; }

    /// By their sequence.
    QList<RealtimeCachedMessage> Messages() const;
    /// The lowest sequence among the messages that are here.
    std::optional<qint64> OldestSequence() const {
        return m_messages.empty() ? std::nullopt : std::optional(m_messages.begin()->first);
    }
    std::optional<qint64> NewestSequence() const {
        return m_messages.empty() ? std::nullopt : std::optional(m_messages.rbegin()->first);
    }
    /// How far the messages are here without a gap: what is missing up to there will not come.
    qint64 WholeThrough();
    bool HasGap() { return NewestSequence() > WholeThrough(); }
    /// After the newest page from the service, which no longer has what is still missing.
    void SettleGaps() { m_settledThrough = LastMessageSequence; }
    /// After a page from the disk, which may lack what another device has received.
    void DoubtGaps() { m_settledThrough = OldestSequence().value_or(0); }
    qsizetype MessageCount() const { return m_sequences.size(); }
    /// Null when it is not here.
    RealtimeCachedMessage* Find(qint64 messageId);
    /// For an edit or a deletion. One that is missing has the history loaded anew, unless it is older than those here:
    /// then it comes as it is by now whenever it is loaded.
    RealtimeCachedMessage* FindToChange(qint64 messageId, qint64 sequence);

    void ApplyDisplayName(const std::optional<QString>& name, qint64 revision);
    void ApplyUnread(std::optional<qint64> count, qint64 revision);
    /// Whoever may no longer read keeps no messages.
    void ApplyPermissions(const ConversationStateChangeItem& change);
    /// Hidden and purged messages are not kept.
    void UpsertMessage(const DirectMessageReceived& message);
    void ApplyArchive(qint64 throughSequence);
    /// All but its messages and its unread count.
    void ApplyHistoryMetadata(const ConversationHistoryResult& history);
    void ClearMessages();
    /// Lets go of the older ones.
    void KeepNewest(qsizetype count);

private:
    void PruneMessagesAtOrBefore(qint64 sequence);

    /// By their sequence.
    std::map<qint64, RealtimeCachedMessage> m_messages;
    /// By the message's id.
    QHash<qint64, qint64> m_sequences;
    qint64 m_settledThrough = 0;
    std::optional<qint64> m_unread;
    qint64 m_unreadRevision = 0;
    qint64 m_permissionRevision = 0;
    qint64 m_permissionsChangedAt = 0;
};

} // namespace Dravelin::Realtime
