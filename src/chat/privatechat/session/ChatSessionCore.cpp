#include "chat/privatechat/session/ChatSessionCore.h"

#include "chat/privatechat/session/ChatMediaText.h"
#include "core/Log.h"
#include "realtime/sync/RealtimePendingDeliverySync.h"

// Turns, the snapshot, and what opens and loads. What the user does to messages lies in ChatActions.cpp, and what the
// service pushes in ChatEvents.cpp.

namespace Dravelin::PrivateChat {

using namespace Realtime;
using RealtimePendingDeliverySync::RetryRateLimitAsync;

namespace {

constexpr int MostStoredConversations = 10'000;
constexpr int ListPage = 100;
constexpr int HistoryPage = 50;
constexpr int PendingPage = 200;
constexpr int MostShownPending = 200;
/// Of the open conversation, whose oldest messages go by the page.
constexpr int MostKept = 200;

bool IsOf(const ChatMessageView& view, const RealtimeCachedMessage& message) {
    return view.Id == message.MessageId && view.Sequence == message.ConversationSequence &&
           view.Timestamp == message.ServerTimestampUnixMs && view.Version == message.Version &&
           view.Deleted == message.IsDeleted();
}

ChatMessageView Shown(const RealtimeCachedMessage& message) {
    return {.Key = QString("m:%1").arg(message.MessageId),
            .Body = message.IsDeleted() ? "این پیام حذف شده است." : ChatMediaText::Decode(message.Payload),
            .Id = message.MessageId,
            .Sequence = message.ConversationSequence,
            .Sender = message.SenderUserId,
            .Timestamp = message.ServerTimestampUnixMs,
            .Version = message.Version,
            .Deleted = message.IsDeleted(),
            .Edited = message.EditedAtUnixMs && !message.IsDeleted()};
}

/// Waits for the end of a task that holds up nothing by failing. The result tells whether it has.
Task<Completion<>> EndOf(Task<> task) {
    const Completion<> outcome;
    try {
        co_await task;
        outcome.TrySet();
    } catch (const OperationCancelled&) {
        throw;
    } catch (...) {
        outcome.TryFail(std::current_exception());
    }
    co_return outcome;
}

} // namespace

ChatSessionCore::ChatSessionCore(qint64 userId, const RealtimeClientOptions& options, const QString& databasePath)
    : UserId(userId), m_local(databasePath, userId), m_client(options) {
    if (userId < 1)
        throw std::out_of_range("userId");
    m_turn.TrySet();
    m_store.CurrentUserId = userId;
    m_snapshot.UserId = userId;
    ListenToClient();
}

void ChatSessionCore::Cancel() {
    m_stop.Cancel();
    m_client.Disconnect();
}

qint64 ChatSessionCore::ReadThrough(qint64 conversationId) {
    const RealtimeConversationState* state = m_store.Find(conversationId);
    return state ? state->LastReadSequence : 0;
}

Task<> ChatSessionCore::Run(Body body) {
    const Scope scope(this, m_stop.Token());
    const Completion<> isOver;
    const Completion<> before = std::exchange(m_turn, isOver);
    const auto pass = qScopeGuard([isOver] { isOver.TrySet(); });
    co_await before;
    scope.ThrowIfOver();
    std::exception_ptr failure;
    try {
        co_await body(scope);
    } catch (...) {
        failure = std::current_exception();
    }
    scope.ThrowIfOver();
    try {
        const auto shown = m_selected > 0 ? std::optional(m_selected) : std::nullopt;
        m_pending = co_await scope(m_local.LoadPendingOutgoingAsync(shown, MostShownPending));
        m_hasWaiting = co_await scope(m_local.HasWaitingOutgoingAsync());
    } catch (const DatabaseError&) {
        emit failed(std::current_exception());
    }
    scope.ThrowIfOver();
    Publish();
    if (failure)
        std::rethrow_exception(failure);
}

Task<> ChatSessionCore::RunPatiently(Body body) {
    return RetryRateLimitAsync([this, body] { return Run(body); }, Scope(this, m_stop.Token()));
}

void ChatSessionCore::QueueEvent(Body body) {
    if (IsStopped())
        return;
    m_events.append(std::move(body));
    if (m_events.size() == 1)
        Forget(Run([this](Scope scope) { return EventsAsync(std::exchange(m_events, {}), scope); }));
}

Task<> ChatSessionCore::EventsAsync(QList<Body> events, Scope scope) {
    for (const Body& event : std::as_const(events)) {
        std::exception_ptr error;
        try {
            co_await event(scope);
        } catch (const OperationCancelled&) {
        } catch (...) {
            error = std::current_exception();
        }
        scope.ThrowIfOver();
        if (error)
            emit failed(error);
    }
}

void ChatSessionCore::Publish() {
    ChatSnapshot next{.Revision = m_snapshot.Revision + 1,
                      .UserId = UserId,
                      .SelectedId = m_selected,
                      .Ready = m_client.IsReady(),
                      .HasOlder = m_hasOlder};
    bool isKnown = m_isListComplete;
    for (const ConversationSummary& summary : std::as_const(m_summaries)) {
        if (!CanRead(summary.ConversationId))
            continue;
        const RealtimeConversationState& state = *m_store.Find(summary.ConversationId);
        next.Conversations.append({.Id = summary.ConversationId,
                                   .PeerId = summary.PeerUserId,
                                   .Activity = summary.LastActivityUnixMs.value_or(0),
                                   .Name = state.DisplayName.value_or(QString()),
                                   .CanSend = state.CanSend,
                                   .CanRead = state.CanRead,
                                   .Unread = state.UnreadCount()});
        isKnown &= state.UnreadCount().has_value();
        if (state.UnreadCount() > 0)
            next.HasUnread = true;
    }
    if (!next.HasUnread && isKnown)
        next.HasUnread = false;
    std::ranges::sort(next.Conversations, std::greater(), [](const ChatConversationView& conversation) {
        return std::pair(conversation.Activity, conversation.Id);
    });

    if (m_selected > 0 && CanRead(m_selected)) {
        // Both lists go by the sequence. To read all texts anew, at each message that comes, would take too long.
        auto last = m_snapshot.Messages.cbegin();
        const auto end = m_snapshot.Messages.cend();
        for (const RealtimeCachedMessage& message : m_store.Find(m_selected)->Messages()) {
            while (last != end && last->Id > 0 && last->Sequence < message.ConversationSequence)
                ++last;
            ChatMessageView& shown =
                next.Messages.emplace_back(last != end && IsOf(*last, message) ? *last : Shown(message));
            shown.Delivered = m_delivered.contains(message.MessageId);
            shown.Read =
                message.SenderUserId == UserId && message.ConversationSequence <= m_peerReads.value(m_selected);
        }
        for (const LocalPendingOutgoingMessage& message : m_pending + m_leaving) {
            if (message.ConversationId == m_selected)
                next.Messages.append(Waiting(message));
        }
    }
    m_snapshot = std::move(next);
    emit changed();
}

ChatMessageView ChatSessionCore::Waiting(const LocalPendingOutgoingMessage& message) const {
    return {.Key = "q:" + message.ClientMessageId,
            .Body = ChatMediaText::Decode(message.Payload),
            .ClientMessageId = QUuid(message.ClientMessageId),
            .Sender = UserId,
            .Timestamp = message.CreatedAtUnixMs,
            .Queued = !message.HasFailed(),
            .Failed = message.HasFailed()};
}

bool ChatSessionCore::CanRead(qint64 conversationId) {
    const RealtimeConversationState* state = m_store.Find(conversationId);
    return state && state->CanRead &&
           (conversationId == m_archivedDraft || !m_store.IsConversationArchived(conversationId));
}

bool ChatSessionCore::CanSend(qint64 conversationId) {
    return CanRead(conversationId) && m_summaries.contains(conversationId) && m_store.Find(conversationId)->CanSend;
}

void ChatSessionCore::Select(qint64 conversationId, bool composeArchived) {
    m_selected = conversationId;
    m_archivedDraft = composeArchived ? conversationId : 0;
    m_hasOlder = false;
    ++m_selectionVersion;
}

void ChatSessionCore::CloseSelection() {
    Select(0, false);
    // Whoever opens the window again does not find it, also while something else has its turn.
    Publish();
    // After what the user did there, which may still wait.
    Forget(Run([this](Scope) -> Task<> {
        TrimInactiveMessages();
        co_return;
    }));
}

void ChatSessionCore::TrimInactiveMessages() {
    for (const qint64 id : m_store.ConversationIds()) {
        if (id != m_selected)
            m_store.Find(id)->ClearMessages();
    }
    RealtimeConversationState* open = m_store.Find(m_selected);
    // A gap is closed first.
    if (!open || m_keepsAll || open->MessageCount() < MostKept + HistoryPage || open->HasGap())
        return;
    open->KeepNewest(MostKept);
    m_hasOlder = true;
}

void ChatSessionCore::Remember(ConversationSummary summary) {
    m_store.ApplyConversationSummary(summary);
    m_summaries[summary.ConversationId] = summary;
}

void ChatSessionCore::UpdateActivity(const DirectMessageReceived& message) {
    if (const auto summary = m_summaries.find(message.ConversationId); summary != m_summaries.end())
        summary->LastActivityUnixMs = std::max(summary->LastActivityUnixMs.value_or(0), message.ServerTimestampUnixMs);
}

std::optional<ConversationSummary> ChatSessionCore::CurrentSummary(qint64 conversationId) {
    const RealtimeConversationState* state = m_store.Find(conversationId);
    if (!state || !m_summaries.contains(conversationId))
        return {};
    ConversationSummary summary = m_summaries[conversationId];
    summary.LastMessageSequence = state->LastMessageSequence;
    summary.LastReadSequence = state->LastReadSequence;
    summary.CanSend = state->CanSend;
    summary.CanRead = state->CanRead;
    summary.DisplayName = state->DisplayName;
    summary.DisplayNameRevision = state->DisplayNameRevision;
    summary.PurgedThroughSequence = state->PurgedThroughSequence;
    summary.PurgedBeforeUnixMs = state->PurgedBeforeUnixMs;
    std::tie(summary.UnreadCount, summary.UnreadRevision) = state->CaptureUnreadSnapshot();
    if (const auto permissions = m_store.PermissionsOf(conversationId))
        summary.PermissionRevision = permissions->PermissionRevision;
    return summary;
}

Task<> ChatSessionCore::SaveStateAsync(qint64 conversationId, Scope scope) {
    if (const auto summary = CurrentSummary(conversationId)) {
        m_summaries[conversationId] = *summary;
        co_await scope(m_local.SaveConversationSummariesAsync({*summary}));
    } else if (const RealtimeConversationState* state = m_store.Find(conversationId)) {
        const auto [count, revision] = state->CaptureUnreadSnapshot();
        co_await scope(m_local.SaveUnreadCountAsync(conversationId, count, revision));
    }
}

Task<> ChatSessionCore::InitializeAsync() {
    return Run([this](Scope scope) -> Task<> {
        co_await scope(m_session.InitializeLocalStoreAsync({}));
        for (const ConversationSummary& summary :
             co_await scope(m_session.LoadCachedConversationsAsync(MostStoredConversations, {})))
            Remember(summary);
    });
}

Task<> ChatSessionCore::ConnectAsync(QString endpoint, QString username, QString token) {
    // Nobody has to wait for it.
    const Scope scope(this, m_stop.Token());
    m_address = AddressForLog(endpoint);
    try {
        co_await scope(m_client.ConnectAsync(endpoint, token, username, scope.Token()));
    } catch (const std::exception&) {
        scope.ThrowIfOver();
        TellProblem(std::current_exception());
        throw;
    }
}

void ChatSessionCore::StopWaitingForLink() {
    if (m_client.State() == RealtimeConnectionState::Reconnecting)
        m_client.Disconnect();
}

Task<> ChatSessionCore::SynchronizeAsync() {
    const Scope sync(this, m_stop.Token());
    if (!m_client.IsReady())
        co_return;
    m_isCatchingUp = true;
    // The player can choose from the list while the rest is fetched.
    ListWalk walk{.known = m_summaries};
    const Completion<> list = co_await EndOf(RunPatiently([&, this](Scope scope) -> Task<> {
        co_await ListAsync(walk, scope);
        emit listed();
    }));
    // From here on it may take long: each message is acknowledged by itself, and each conversation asked about. Only
    // what is done with the answers needs a turn.
    co_await RealtimePendingDeliverySync::DrainAsync(
        m_client, PendingPage,
        [this](QList<DirectMessageReceived> messages) {
            return Run([this, messages](Scope scope) { return KeepAsync(messages, scope); });
        },
        sync);
    // What fails here is tried again at the end.
    co_await EndOf(FlushAsync());
    co_await EndOf(RunPatiently([this](Scope scope) { return RefreshOpenAsync(scope); }));
    list.Result();
    const auto inTurn = [this](std::function<Task<>()> step) {
        return Run([this, step](Scope) -> Task<> {
            co_await step();
            SettleSelection();
        });
    };
    for (bool hasMore = true; hasMore;) {
        const QList<qint64> open = m_selected > 0 ? QList{m_selected} : QList<qint64>();
        const RealtimeSyncResult result = co_await sync(m_session.SyncAfterReconnectAsync(open, sync.Token(), inTurn));
        co_await Run([&, this](Scope) -> Task<> {
            Take(result);
            co_return;
        });
        // What cannot be acknowledged is offered again and again.
        const bool hasMorePending = result.PendingHasMore && result.AckedDeliveryCount > 0;
        hasMore = result.ConversationStateChangesHasMore || hasMorePending ||
                  std::ranges::any_of(result.ConversationResults, &ConversationSyncResult::HasMore);
    }
    // The changes may have come with another history.
    co_await RunPatiently([this](Scope scope) -> Task<> {
        co_await RefreshOpenAsync(scope);
        TrimInactiveMessages();
    });
}

void ChatSessionCore::SettleSelection() {
    // The stored boundaries hide also the archived conversation that is open for writing.
    if (const auto draft = m_summaries.constFind(m_archivedDraft);
        draft != m_summaries.constEnd() && !m_store.Find(m_archivedDraft))
        Remember(*draft);
    // It was removed on another device, or the right to read it is lost.
    if (m_selected > 0 && !CanRead(m_selected))
        Select(0, false);
}

void ChatSessionCore::Take(const RealtimeSyncResult& result) {
    for (const ConversationSummary& summary : result.ConversationSummaries) {
        // What is known of the others may be newer by now.
        if (!m_summaries.contains(summary.ConversationId))
            Remember(summary);
    }
    // They went after the list was read.
    for (const DirectMessageReceived& message : result.OfflineOutgoingResult->AcceptedMessages)
        UpdateActivity(message);
    for (const qint64 id : result.ArchivedConversationIds) {
        if (m_store.IsConversationArchived(id) && id != m_archivedDraft)
            m_summaries.remove(id);
    }
}

Task<> ChatSessionCore::RefreshOpenAsync(Scope scope) {
    SettleSelection();
    const qint64 open = m_selected;
    const qint64 peerRead = open > 0 ? co_await scope(m_local.LoadPeerReadAsync(open)) : 0;
    // The player may have closed it during the wait.
    if (open > 0 && open == m_selected && CanRead(open)) {
        m_peerReads[open] = peerRead;
        // After a short break the newest page goes on from what the player has loaded, who may be reading there.
        co_await LoadHistoryAsync(open, {}, false, scope);
    }
    m_isCatchingUp = false;
}

Task<> ChatSessionCore::KeepAsync(QList<DirectMessageReceived> messages, Scope scope) {
    const qsizetype refused = messages.removeIf([this](const auto& message) { return !IsAcceptable(message); });
    if (refused > 0)
        Log::Warning("PrivateChat", QString("%1 messages break the rules, and are passed over.").arg(refused));
    co_await scope(m_local.SaveMessagesAsync(messages));
    for (const DirectMessageReceived& message : messages) {
        m_store.ApplyDirectMessage(message);
        UpdateActivity(message);
    }
    TrimInactiveMessages();
}

Task<> ChatSessionCore::ListAllAsync(Scope scope) {
    ListWalk walk{.known = m_summaries};
    co_await ListAsync(walk, scope);
}

Task<> ChatSessionCore::ListAsync(ListWalk& walk, Scope scope) {
    while (true) {
        const ConversationListResult page = co_await scope(
            m_client.GetConversationsAsync(walk.beforeActivity, walk.beforeConversation, ListPage, scope.Token()));
        for (const ConversationSummary& summary : page.Conversations) {
            if (summary.ConversationId < 1 || walk.seen.contains(summary.ConversationId))
                throw std::runtime_error("CHAT_LIST_DID_NOT_ADVANCE");
            walk.seen.insert(summary.ConversationId);
            Remember(summary);
        }
        co_await scope(m_local.SaveConversationSummariesAsync(page.Conversations));
        if (!page.HasMore)
            break;
        if (page.Conversations.isEmpty())
            throw std::runtime_error("CHAT_EMPTY_LIST_CONTINUATION");
        if (!page.Conversations.last().LastActivityUnixMs)
            throw std::runtime_error("CHAT_LIST_DID_NOT_ADVANCE");
        walk.beforeActivity = page.Conversations.last().LastActivityUnixMs;
        walk.beforeConversation = page.Conversations.last().ConversationId;
        // The most recent come first.
        Publish();
    }
    for (const ConversationSummary& known : std::as_const(walk.known)) {
        const qint64 id = known.ConversationId;
        // One with a new message has moved up past the walk while that was held up.
        const bool hasMoved = m_summaries.value(id).LastActivityUnixMs != known.LastActivityUnixMs;
        if (!walk.seen.contains(id) && !hasMoved && id != m_archivedDraft && id != m_selected)
            m_summaries.remove(id);
    }
    m_isListComplete = true;
}

Task<> ChatSessionCore::OpenPeerAsync(qint64 peerId) {
    if (peerId < 1 || peerId == UserId)
        throw std::invalid_argument("Invalid peer.");
    const Scope scope(this, m_stop.Token());
    qint64 conversationId = 0;
    for (const ConversationSummary& summary : std::as_const(m_summaries)) {
        if (summary.PeerUserId == peerId && CanRead(summary.ConversationId))
            conversationId = summary.ConversationId;
    }
    if (conversationId == 0) {
        CloseSelection();
        const int version = m_selectionVersion;
        co_await Run([this, peerId, &conversationId](Scope turn) -> Task<> {
            const RealtimeOpenConversationResult opened =
                co_await turn(m_session.OpenDirectConversationAsync(peerId, false, HistoryPage, turn.Token()));
            if (opened.Conversation.PeerUserId != peerId)
                throw std::runtime_error("CHAT_PEER_MISMATCH");
            Remember(RealtimeChatSession::ToDirectConversationSummary(opened.Conversation));
            conversationId = opened.Conversation.ConversationId;
        });
        scope.ThrowIfOver();
        // The user has gone elsewhere meanwhile.
        if (version != m_selectionVersion)
            co_return;
    }
    // Also a listed one stays open: the catch-up may yet tell that another device has removed it long ago.
    co_await OpenConversationAsync(conversationId, true);
}

Task<> ChatSessionCore::OpenConversationAsync(qint64 conversationId, bool composeArchived) {
    Select(conversationId, composeArchived);
    const Scope scope(this, m_stop.Token());
    const int version = m_selectionVersion;
    // It does not wait for its turn: a long catch-up may have it.
    co_await ShowStoredAsync(conversationId, version, scope);
    co_await RunPatiently([this, conversationId, version](Scope turn) -> Task<> {
        // All that was read further up in the one before would show at once when that is opened again. Its newest page
        // stays, or it could show empty until that is read from the disk.
        for (const qint64 id : m_store.ConversationIds()) {
            if (id != m_selected)
                m_store.Find(id)->KeepNewest(HistoryPage);
        }
        if (version == m_selectionVersion && m_client.IsReady() && CanRead(conversationId))
            co_await LoadHistoryAsync(conversationId, {}, true, turn);
    });
}

Task<> ChatSessionCore::ShowStoredAsync(qint64 conversationId, int version, Scope scope) {
    if (!CanRead(conversationId))
        co_return Publish();
    const qint64 peerRead = co_await scope(m_local.LoadPeerReadAsync(conversationId));
    m_peerReads[conversationId] = std::max(m_peerReads.value(conversationId), peerRead);
    m_delivered += co_await scope(m_local.LoadDeliveredAsync(conversationId));
    const ConversationHistoryResult stored =
        co_await scope(m_session.LoadCachedHistoryAsync(conversationId, {}, HistoryPage, scope.Token()));
    const auto pending = co_await scope(m_local.LoadPendingOutgoingAsync(conversationId, MostShownPending));
    if (version != m_selectionVersion)
        co_return;
    m_hasOlder = stored.HasMore;
    m_pending = pending;
    Publish();
}

Task<> ChatSessionCore::LoadHistoryAsync(qint64 conversationId, std::optional<qint64> before, bool replaces,
                                         Scope scope) {
    const ConversationHistoryResult page =
        co_await scope(m_session.LoadServerHistoryAsync(conversationId, before, HistoryPage, replaces, scope.Token()));
    if (conversationId == m_selected) {
        // What is archived is not shown, whatever the service still has of it.
        const RealtimeConversationState& state = *m_store.Find(conversationId);
        const qint64 first = std::max(state.ArchivedThroughSequence + 1, page.OldestAvailableSequence.value_or(1));
        m_hasOlder = page.HasMore && state.OldestSequence() > first;
    }
    co_await SaveStateAsync(conversationId, scope);
}

Task<> ChatSessionCore::OlderAsync() {
    return RunPatiently([this, id = m_selected, version = m_selectionVersion](Scope scope) -> Task<> {
        if (id < 1 || version != m_selectionVersion || !m_hasOlder || !CanRead(id))
            co_return;
        const std::optional<qint64> before = m_store.Find(id)->OldestSequence();
        if (m_client.IsReady())
            co_return co_await LoadHistoryAsync(id, before, false, scope);
        const ConversationHistoryResult page =
            co_await scope(m_session.LoadCachedHistoryAsync(id, before, HistoryPage, scope.Token()));
        m_hasOlder = page.HasMore;
    });
}

} // namespace Dravelin::PrivateChat
