#pragma once

#include "realtime/state/RealtimeConversationState.h"

namespace Dravelin::Realtime {

/// What came of one page of a conversation's changes.
struct ConversationChangesApplyResult {
    qint64 ConversationId = 0;
    int AppliedCount = 0;
    int IgnoredCount = 0;
    /// Edits and deletions of messages that are not here, or are newer here.
    int MissingMessageChangeCount = 0;
    bool IsCursorStale = false;
    bool RequiresHistoryReload = false;
    qint64 LastAppliedChangeId = 0;
};

/// All that is known of the user's conversations, in memory. Unread counts, names, permissions and archive boundaries
/// are remembered for conversations that are not here, too, so that nothing older can come back with them. Anything
/// older than what is known is passed over. Main thread only.
class RealtimeConversationStore {
public:
    /// 0 while it is not known; then every read receipt counts as the user's own.
    qint64 CurrentUserId = 0;

    /// Moves whenever a permission has become another.
    qint64 PermissionGeneration() const { return m_permissionGeneration; }
    QList<qint64> ConversationIds() const;
    /// Null when it is not here.
    RealtimeConversationState* Find(qint64 conversationId);
    RealtimeConversationState& GetOrCreateConversation(qint64 conversationId);
    std::optional<ConversationStateChangeItem> PermissionsOf(qint64 conversationId) const;
    /// With its revision.
    std::pair<std::optional<QString>, qint64> TryGetConversationDisplayName(qint64 conversationId) const;
    bool IsConversationArchived(qint64 conversationId);

    /// False when it is not here.
    bool RemoveConversation(qint64 conversationId) { return m_conversations.erase(conversationId) > 0; }
    /// Forgets everything but the user.
    void Clear();

    void ApplyConversationUnread(qint64 conversationId, std::optional<qint64> count, qint64 revision);
    /// False for an older name, or none.
    bool ApplyConversationDisplayName(qint64 conversationId, const std::optional<QString>& name, qint64 revision);
    /// False for an older permission.
    bool ApplyConversationPermissions(const ConversationStateChangeItem& change);
    /// Whether the conversation is hidden now.
    bool ApplyConversationArchive(qint64 conversationId, qint64 archivedThroughSequence);
    /// Puts the name and the permissions that count into the summary.
    void ApplyConversationSummary(ConversationSummary& summary);
    RealtimeConversationState& ApplyDirectMessage(const DirectMessageReceived& message);
    RealtimeConversationState& MergeHistory(const ConversationHistoryResult& history);
    /// The newest page takes the place of the messages that it covers; the cursor may move back.
    RealtimeConversationState& ReplaceHistoryAfterStaleCursor(const ConversationHistoryResult& history,
                                                              qint64 latestAvailableChangeId);
    ConversationChangesApplyResult ApplyConversationChanges(const ConversationChangesResult& changes);
    /// False when the message is not here, or is newer here; so with a deletion.
    bool ApplyMessageEdited(const MessageEditedReceived& edit);
    bool ApplyMessageDeleted(const MessageDeletedReceived& deletion);
    void ApplyReadReceipt(const ReadReceiptReceived& receipt);

private:
    struct Unread {
        qint64 count = 0;
        qint64 revision = 0;
    };
    struct Name {
        std::optional<QString> text;
        qint64 revision = 0;
    };

    bool ApplyChange(const ConversationChangeItem& change, ConversationChangesApplyResult& result);
    /// All that may be shown of a message of that sequence is already gone.
    bool IsHidden(qint64 conversationId, qint64 sequence) const;

    std::map<qint64, RealtimeConversationState> m_conversations;
    QHash<qint64, Unread> m_unread;
    QHash<qint64, Name> m_names;
    QHash<qint64, ConversationStateChangeItem> m_permissions;
    QHash<qint64, qint64> m_archivedThrough;
    qint64 m_permissionGeneration = 0;
};

} // namespace Dravelin::Realtime
