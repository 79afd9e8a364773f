#include "realtime/sync/RealtimeSyncCoordinator.h"

#include "core/Log.h"
#include "realtime/client/RealtimeErrors.h"

namespace Dravelin::Realtime {
namespace {

constexpr int LargestHistoryPage = 500;

} // namespace

IRealtimeLocalStore& RealtimeSyncCoordinator::LocalStore() const {
    if (!m_localStore)
        throw std::logic_error("Local store is not configured.");
    return *m_localStore;
}

Task<> RealtimeSyncCoordinator::InitializeLocalStoreAsync(CancellationToken token) {
    const Scope scope(this, std::move(token));
    co_await scope(LocalStore().InitializeAsync());
    co_await RestoreArchiveBoundariesAsync(scope);
}

Task<> RealtimeSyncCoordinator::RestoreArchiveBoundariesAsync(Scope scope) {
    auto* archive = dynamic_cast<IRealtimeArchiveBoundaryStore*>(m_localStore);
    if (!archive)
        co_return;
    const QMap<qint64, qint64> boundaries = co_await scope(archive->LoadArchiveBoundariesAsync());
    for (const auto& [id, boundary] : boundaries.asKeyValueRange())
        m_store.ApplyConversationArchive(id, boundary);
}

Task<> RealtimeSyncCoordinator::RestoreChangeCursorAsync(qint64 conversationId, Scope scope) {
    if (!m_localStore || m_store.GetOrCreateConversation(conversationId).LastAppliedChangeId > 0)
        co_return;
    const qint64 stored = co_await scope(m_localStore->LoadConversationChangeCursorAsync(conversationId));
    m_store.GetOrCreateConversation(conversationId).LastAppliedChangeId = stored;
}

Task<> RealtimeSyncCoordinator::SaveConversationSummaryAsync(ConversationSummary conversation,
                                                             CancellationToken token) {
    const Scope scope(this, std::move(token));
    QList<ConversationSummary> summaries{conversation};
    co_await SaveSummariesAsync(summaries, scope);
}

Task<> RealtimeSyncCoordinator::SaveSummariesAsync(QList<ConversationSummary>& summaries, Scope scope) {
    for (ConversationSummary& summary : summaries)
        m_store.ApplyConversationSummary(summary);
    if (!m_localStore)
        co_return;
    try {
        co_await scope(m_localStore->SaveConversationSummariesAsync(summaries));
    } catch (const DatabaseError&) {
        // The service tells them again, except what has only changed here.
        Log::CurrentError("realtime");
        LastPermissionPersistenceError = std::current_exception();
        for (const ConversationSummary& summary : std::as_const(summaries))
            QueuePermissionWrite(summary.ConversationId);
    }
}

Task<QList<ConversationSummary>> RealtimeSyncCoordinator::LoadLocalConversationsAsync(int limit,
                                                                                      CancellationToken token) {
    const Scope scope(this, std::move(token));
    LocalStore();
    co_await RestoreArchiveBoundariesAsync(scope);
    QList<ConversationSummary> conversations = co_await scope(m_localStore->LoadConversationsAsync(limit));
    for (ConversationSummary& summary : conversations) {
        // Memory and disk may each have what is newer.
        const qint64 id = summary.ConversationId;
        m_store.ApplyConversationDisplayName(id, summary.DisplayName, summary.DisplayNameRevision);
        std::tie(summary.DisplayName, summary.DisplayNameRevision) = m_store.TryGetConversationDisplayName(id);
        const ConversationStateChangeItem stored = PermissionsIn(summary);
        const auto known = m_store.PermissionsOf(id);
        if (known && PermissionOrdering::CanApply(stored, *known)) {
            summary.CanSend = known->CanSend;
            summary.CanRead = known->CanRead;
            summary.PermissionRevision = known->PermissionRevision;
        } else if (known) {
            m_store.ApplyConversationPermissions(stored);
        }
    }
    conversations.removeIf(std::not_fn(&ConversationSummary::CanRead));
    co_return conversations;
}

Task<ConversationHistoryResult> RealtimeSyncCoordinator::LoadLocalHistoryAsync(qint64 conversationId,
                                                                               std::optional<qint64> beforeSequence,
                                                                               int limit, CancellationToken token) {
    const Scope scope(this, std::move(token));
    const ConversationHistoryResult page =
        co_await scope(LocalStore().LoadHistoryAsync(conversationId, beforeSequence, limit));
    // The right may have been lost meanwhile.
    if (const auto permissions = m_store.PermissionsOf(conversationId); permissions && !permissions->CanRead)
        throw RealtimeProtocolErrorException(
            {.Code = ErrorCodes::ConversationNotAllowed, .Message = "Conversation is not readable."});
    co_return page;
}

Task<ConversationHistoryResult> RealtimeSyncCoordinator::LoadServerHistoryAsync(qint64 conversationId,
                                                                                std::optional<qint64> beforeSequence,
                                                                                int limit, bool replaceExistingMessages,
                                                                                CancellationToken token) {
    const Scope scope = BeginOnline(std::move(token));
    if (conversationId < 1)
        throw std::out_of_range("conversationId");
    co_await RestoreChangeCursorAsync(conversationId, scope);
    const ConversationHistoryResult page = co_await scope(m_client.GetConversationHistoryAsync(
        conversationId, beforeSequence, std::clamp(limit, 1, LargestHistoryPage), scope.Token()));
    RealtimeConversationState& state = m_store.GetOrCreateConversation(conversationId);
    const qint64 cursor = state.LastAppliedChangeId;
    // What the newest page does not go on from would lie behind a gap.
    const bool goesOn = std::ranges::any_of(page.Messages, [whole = state.WholeThrough()](const auto& message) {
        return message.ConversationSequence <= whole + 1;
    });
    const bool replaces = replaceExistingMessages || (!beforeSequence && !goesOn);
    if (replaces)
        m_store.ReplaceHistoryAfterStaleCursor(page, cursor);
    else
        m_store.MergeHistory(page);
    if (!beforeSequence)
        state.SettleGaps();
    if (m_localStore)
        co_await scope(m_localStore->SaveHistoryAsync(page, replaces, cursor));
    co_return page;
}

Task<ConversationArchiveResult> RealtimeSyncCoordinator::ArchiveConversationAsync(qint64 conversationId,
                                                                                  CancellationToken token) {
    const Scope scope = BeginOnline(std::move(token));
    if (conversationId < 1)
        throw std::out_of_range("conversationId");
    const ConversationArchiveResult result =
        co_await scope(m_client.ArchiveConversationAsync(conversationId, scope.Token()));
    const qint64 id = result.ConversationId;
    m_store.ApplyConversationArchive(id, result.ArchivedThroughSequence);
    m_store.ApplyConversationUnread(id, result.UnreadCount, result.UnreadRevision);
    if (m_localStore) {
        if (auto* unread = dynamic_cast<IRealtimeUnreadStore*>(m_localStore))
            co_await scope(unread->SaveUnreadCountAsync(id, result.UnreadCount, result.UnreadRevision));
        co_await scope(
            m_localStore->ArchiveConversationAsync(id, result.ArchivedThroughSequence, result.ArchivedAtUnixMs));
    }
    co_return result;
}

Task<bool> RealtimeSyncCoordinator::ApplyConversationPermissionsChangedAsync(ConversationStateChangeItem change,
                                                                             CancellationToken token) {
    const Scope scope(this, std::move(token));
    if (change.ConversationId < 1 || change.ChangeType != RealtimeMessageType::ConversationPermissionsChangedReceived)
        throw std::invalid_argument("A conversation permission change is required.");
    if (!m_store.ApplyConversationPermissions(change))
        co_return false;
    QueuePermissionWrite(change.ConversationId);
    co_await RetryPermissionPersistenceAsync(scope.Token());
    co_return true;
}

void RealtimeSyncCoordinator::QueuePermissionWrite(qint64 conversationId) {
    if (m_localStore)
        m_pendingPermissions.insert(conversationId);
}

Task<> RealtimeSyncCoordinator::RetryPermissionPersistenceAsync(CancellationToken token) {
    if (m_pendingPermissions.isEmpty())
        co_return;
    const Scope scope(this, std::move(token));
    // An item without an id is taken whatever the cursor says.
    ConversationStateChangesResult page;
    for (const qint64 id : std::as_const(m_pendingPermissions)) {
        if (auto permissions = m_store.PermissionsOf(id)) {
            permissions->StateChangeId = 0;
            page.Changes.append(*permissions);
        }
    }
    try {
        const auto applied = co_await scope(m_localStore->ApplyConversationStateChangesAsync(page));
        for (const ConversationStateChangeItem& permissions : applied.EffectivePermissions)
            m_store.ApplyConversationPermissions(permissions);
        for (const ConversationStateChangeItem& written : std::as_const(page.Changes)) {
            // What was pushed meanwhile stays queued.
            const auto now = m_store.PermissionsOf(written.ConversationId);
            if (!now || (now->CanSend == written.CanSend && now->CanRead == written.CanRead) ||
                !PermissionOrdering::CanApply(written, *now))
                m_pendingPermissions.remove(written.ConversationId);
        }
        if (m_pendingPermissions.isEmpty())
            LastPermissionPersistenceError = nullptr;
    } catch (const DatabaseError&) {
        Log::CurrentError("realtime");
        LastPermissionPersistenceError = std::current_exception();
    }
}

} // namespace Dravelin::Realtime
