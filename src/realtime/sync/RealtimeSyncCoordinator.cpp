#include "realtime/sync/RealtimeSyncCoordinator.h"

#include "core/Concurrently.h"
#include "core/Log.h"
#include "realtime/protocol/MessagePack.h"
#include "realtime/sync/RealtimePendingDeliverySync.h"

// Catching up. Sending lies in Outbox.cpp, and what moves between service, memory and disk besides in Bridging.cpp.

namespace Dravelin::Realtime {

using RealtimePendingDeliverySync::RetryRateLimitAsync;

namespace {

/// Each costs the service a request, and it may limit them.
constexpr int ConversationsAtATime = 4;

} // namespace

struct RealtimeSyncCoordinator::CatchUp {
    Scope scope;
    /// Whatever changes memory goes by it.
    InTurn inTurn;
    RealtimeSyncResult result;
    /// The conversations whose changes have to be followed.
    QSet<qint64> conversations;
    /// What this run has found archived, and how far.
    QMap<qint64, qint64> archivedThrough;
};

RealtimeSyncCoordinator::RealtimeSyncCoordinator(IRealtimeSyncClient& client, RealtimeConversationStore& store,
                                                 IRealtimeLocalStore* localStore, RealtimeSyncOptions options)
    : m_client(client), m_store(store), m_localStore(localStore), m_options(options) {
    m_options.Validate();
}

Scope RealtimeSyncCoordinator::BeginOnline(CancellationToken token) {
    const Scope scope(this, std::move(token));
    if (!m_client.IsReady())
        throw RealtimeClientException("Realtime client is not ready.");
    m_store.CurrentUserId = m_client.AuthenticatedUserId();
    return scope;
}

Task<RealtimeSyncResult> RealtimeSyncCoordinator::SyncAfterReconnectAsync(QList<qint64> conversationIds,
                                                                          CancellationToken token, InTurn inTurn) {
    CatchUp run{.scope = BeginOnline(std::move(token)), .inTurn = std::move(inTurn)};
    co_await run.inTurn([&]() -> Task<> {
        co_await RetryPermissionPersistenceAsync(run.scope.Token());
        co_await RestoreArchiveBoundariesAsync(run.scope);
    });
    run.conversations = {conversationIds.begin(), conversationIds.end()};
    for (const qint64 id : m_store.ConversationIds()) {
        if (m_store.Find(id)->LastMessageSequence > 0)
            run.conversations.insert(id);
    }
    co_await ListConversationsAsync(run);
    co_await FollowStateChangesAsync(run);
    co_await FetchPendingAsync(run);
    if (m_localStore)
        co_await run.inTurn([&]() -> Task<> {
            run.result.OfflineOutgoingResult = co_await FlushPendingOutgoingAsync({}, run.scope.Token());
        });
    run.scope.ThrowIfOver();
    if (run.result.OfflineOutgoingResult) {
        for (const qint64 id : std::as_const(run.result.OfflineOutgoingResult->AffectedConversationIds)) {
            run.conversations.insert(id);
            run.result.AddAffectedConversation(id);
        }
    }
    co_await FollowConversationsAsync(conversationIds, run);
    co_return run.result;
}

Task<> RealtimeSyncCoordinator::ListConversationsAsync(CatchUp& run) {
    RealtimeSyncResult& result = run.result;
    std::optional<qint64> beforeActivity;
    std::optional<qint64> beforeConversation;
    for (int page = 0; page < m_options.MaxConversationListPages; ++page) {
        const ConversationListResult list = co_await RetryRateLimitAsync(
            [&] {
                return m_client.GetConversationsAsync(beforeActivity, beforeConversation,
                                                      m_options.ConversationListLimit, run.scope.Token());
            },
            run.scope);
        result.ConversationSummaries += list.Conversations;
        result.ConversationListHasMore = list.HasMore;
        if (!list.HasMore || list.Conversations.isEmpty())
            break;
        const ConversationSummary& last = list.Conversations.last();
        const bool stands = beforeActivity == last.LastActivityUnixMs && beforeConversation == last.ConversationId;
        if (!last.LastActivityUnixMs || stands)
            break;
        beforeActivity = last.LastActivityUnixMs;
        beforeConversation = last.ConversationId;
    }
    co_await run.inTurn([&] { return SaveSummariesAsync(result.ConversationSummaries, run.scope); });
    for (const ConversationSummary& summary : std::as_const(result.ConversationSummaries)) {
        run.conversations.insert(summary.ConversationId);
        result.AddAffectedConversation(summary.ConversationId);
    }
}

Task<> RealtimeSyncCoordinator::FollowStateChangesAsync(CatchUp& run) {
    RealtimeSyncResult& result = run.result;
    qint64 cursor =
        m_localStore ? co_await run.scope(m_localStore->LoadConversationStateChangeCursorAsync()) : m_stateCursor;
    for (int page = 0; page < m_options.MaxConversationStateChangesPages; ++page) {
        ConversationStateChangesResult changes = co_await RetryRateLimitAsync(
            [&] {
                return m_client.GetConversationStateChangesAsync(cursor, m_options.ConversationStateChangesLimit,
                                                                 run.scope.Token());
            },
            run.scope);
        if (changes.IsCursorStale || (cursor >= 1 && cursor > changes.LatestAvailableStateChangeId)) {
            if (std::exchange(result.ConversationStateCursorStale, true))
                throw RealtimeClientException("User state cursor is stale after replay reset.");
            cursor = m_stateCursor = 0;
            if (m_localStore)
                co_await run.scope(m_localStore->ResetConversationStateChangeCursorAsync());
            --page;
            continue;
        }
        changes.Changes.removeIf([&](const auto& change) { return change.ConversationId < 1; });
        co_await run.inTurn([&]() -> Task<> {
            ApplyStateChanges(changes, cursor, run);
            if (m_localStore)
                co_await run.scope(m_localStore->ApplyConversationStateChangesAsync(changes));
        });
        for (const ConversationStateChangeItem& change : std::as_const(changes.Changes))
            cursor = std::max(cursor, change.StateChangeId);
        result.LastAppliedConversationStateChangeId = m_stateCursor = cursor;
        result.ConversationStateChangesHasMore = changes.HasMore;
        if (!changes.HasMore)
            break;
    }
}

void RealtimeSyncCoordinator::ApplyStateChanges(const ConversationStateChangesResult& page, qint64 cursor,
                                                CatchUp& run) {
    RealtimeSyncResult& result = run.result;
    for (const ConversationStateChangeItem& change : page.Changes) {
        const qint64 id = change.ConversationId;
        const bool isArchive = change.ChangeType == RealtimeMessageType::ConversationArchivedReceived;
        const bool isPermission = change.ChangeType == RealtimeMessageType::ConversationPermissionsChangedReceived;
        if (change.StateChangeId <= cursor || (!isArchive && !isPermission)) {
            ++result.ConversationStateChangesIgnoredCount;
            continue;
        }
        ++result.ConversationStateChangesAppliedCount;
        if (isArchive && m_store.ApplyConversationArchive(id, change.ArchivedThroughSequence)) {
            run.conversations.remove(id);
            run.archivedThrough[id] = std::max(run.archivedThrough.value(id), change.ArchivedThroughSequence);
            result.AddArchivedConversation(id);
        } else if (isArchive) {
            result.AddAffectedConversation(id);
        } else {
            m_store.ApplyConversationPermissions(change);
            const ConversationStateChangeItem inForce = *m_store.PermissionsOf(id);
            result.AddPermissionChange(inForce);
            const auto& listed = result.ConversationSummaries;
            if (!inForce.CanRead)
                run.conversations.remove(id);
            else if (std::ranges::find(listed, id, &ConversationSummary::ConversationId) != listed.end())
                run.conversations.insert(id);
        }
    }
}

Task<> RealtimeSyncCoordinator::FetchPendingAsync(CatchUp& run) {
    RealtimeSyncResult& result = run.result;
    for (int page = 0; page < m_options.MaxPendingPages; ++page) {
        const SyncPendingResult pending = co_await RetryRateLimitAsync(
            [&] { return m_client.SyncPendingAsync(m_options.PendingLimit, run.scope.Token()); }, run.scope);
        // First, since a lost answer to the acknowledgement ends the run, and the message is not offered again.
        co_await run.inTurn([&]() -> Task<> {
            if (m_localStore)
                co_await run.scope(m_localStore->SaveMessagesAsync(pending.Messages));
            ApplyPending(pending.Messages, run);
        });
        for (const DirectMessageReceived& message : pending.Messages) {
            if (co_await RealtimePendingDeliverySync::AcknowledgeAsync(m_client, message, run.scope))
                ++result.AckedDeliveryCount;
        }
        result.PendingHasMore = pending.HasMore;
        if (!pending.HasMore)
            break;
    }
}

void RealtimeSyncCoordinator::ApplyPending(const QList<DirectMessageReceived>& messages, CatchUp& run) {
    for (const DirectMessageReceived& message : messages) {
        ++run.result.PendingMessageCount;
        const qint64 id = message.ConversationId;
        if (id < 1 || message.ConversationSequence <= run.archivedThrough.value(id))
            continue;
        // A newer message brings the conversation back.
        run.archivedThrough.remove(id);
        m_store.ApplyDirectMessage(message);
        run.conversations.insert(id);
        run.result.AddAffectedConversation(id);
    }
}

Task<> RealtimeSyncCoordinator::FollowConversationsAsync(QList<qint64> conversationIds, CatchUp& run) {
    // The list begins with the most recent.
    QList<qint64> inOrder;
    for (const qint64 id : conversationIds + run.result.AffectedConversationIds + run.conversations.values()) {
        if (run.conversations.remove(id))
            inOrder.append(id);
    }
    co_await Concurrently(inOrder.size(), ConversationsAtATime,
                          [&](qsizetype index) { return FollowConversationAsync(inOrder[index], run); });
    co_await run.inTurn([&] { return RetryPermissionPersistenceAsync(run.scope.Token()); });
}

Task<> RealtimeSyncCoordinator::FollowConversationAsync(qint64 conversationId, CatchUp& run) {
    if (const auto* state = m_store.Find(conversationId); conversationId < 1 || (state && !state->CanRead))
        co_return;
    bool isLost = false;
    try {
        const ConversationSyncResult followed = co_await FollowChangesAsync(conversationId, run.inTurn, run.scope);
        run.result.AddConversationResult(followed);
        co_return;
    } catch (const RealtimeProtocolErrorException& refusal) {
        const QString& code = refusal.Error.Code;
        isLost = code == ErrorCodes::ConversationNotAllowed || code == ErrorCodes::ConversationNotFound;
        if (!isLost && (refusal.Error.Retryable || code == ErrorCodes::RateLimited))
            throw;
    } catch (const DecodeError&) {
    }
    // It holds up no other.
    if (!isLost)
        co_return Log::Warning("realtime", "The changes of a conversation cannot be read, and are passed over.");
    co_await run.inTurn([&]() -> Task<> {
        // The user has lost access. Only that is new; the rest of the conversation stays as it is known.
        ConversationStateChangeItem lost =
            m_store.PermissionsOf(conversationId).value_or(ConversationStateChangeItem());
        lost = {.ChangeType = RealtimeMessageType::ConversationPermissionsChangedReceived,
                .ConversationId = conversationId,
                .OccurredAtUnixMs = lost.OccurredAtUnixMs,
                .PermissionRevision = lost.PermissionRevision};
        m_store.ApplyConversationPermissions(lost);
        run.result.AddPermissionChange(lost);
        QueuePermissionWrite(conversationId);
        co_return;
    });
}

Task<ConversationSyncResult> RealtimeSyncCoordinator::SyncConversationChangesAsync(qint64 conversationId,
                                                                                   CancellationToken token) {
    if (conversationId < 1)
        throw std::out_of_range("conversationId");
    return FollowChangesAsync(conversationId, AtOnce, BeginOnline(std::move(token)));
}

Task<ConversationSyncResult> RealtimeSyncCoordinator::FollowChangesAsync(qint64 conversationId, InTurn inTurn,
                                                                         Scope scope) {
    ConversationSyncResult result{.ConversationId = conversationId};
    co_await RestoreChangeCursorAsync(conversationId, scope);
    for (int page = 0; page < m_options.MaxConversationChangesPages; ++page) {
        const ConversationChangesResult changes = co_await RetryRateLimitAsync(
            [&] {
                return m_client.GetConversationChangesAsync(
                    conversationId, m_store.GetOrCreateConversation(conversationId).LastAppliedChangeId,
                    m_options.ConversationChangesLimit, scope.Token());
            },
            scope);
        ConversationChangesApplyResult applied;
        co_await inTurn([&]() -> Task<> {
            // First, so that a page that could not be stored is asked for again.
            if (m_localStore)
                co_await scope(m_localStore->ApplyConversationChangesAsync(changes));
            applied = m_store.ApplyConversationChanges(changes);
        });
        result.AppliedCount += applied.AppliedCount;
        result.IgnoredCount += applied.IgnoredCount;
        result.MissingMessageChangeCount += applied.MissingMessageChangeCount;
        result.LastAppliedChangeId = applied.LastAppliedChangeId;
        result.IsCursorStale |= applied.IsCursorStale;
        result.HasMore = changes.HasMore && !applied.IsCursorStale;
        if (result.HasMore)
            continue;
        if (!applied.RequiresHistoryReload || result.HistoryReloaded)
            break;
        // A loaded history has the edits and deletions, but not who has read what: so the log is read to its end first.
        // It is asked once more for what was pushed while the history was on its way, and found no message to change.
        co_await ReloadHistoryAsync(conversationId, changes.LatestAvailableChangeId, inTurn, scope);
        result.HistoryReloaded = true;
    }
    co_return result;
}

Task<> RealtimeSyncCoordinator::ReloadHistoryAsync(qint64 conversationId, qint64 latestAvailableChangeId, InTurn inTurn,
                                                   Scope scope) {
    const ConversationHistoryResult history = co_await RetryRateLimitAsync(
        [&] {
            return m_client.GetConversationHistoryAsync(conversationId, {}, m_options.HistoryReloadLimit,
                                                        scope.Token());
        },
        scope);
    co_await inTurn([&]() -> Task<> {
        if (m_localStore)
            co_await scope(m_localStore->SaveHistoryAsync(history, true, latestAvailableChangeId));
        m_store.ReplaceHistoryAfterStaleCursor(history, latestAvailableChangeId).SettleGaps();
    });
}

} // namespace Dravelin::Realtime
