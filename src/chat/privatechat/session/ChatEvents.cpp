#include "chat/privatechat/session/ChatMediaText.h"
#include "chat/privatechat/session/ChatSessionCore.h"
#include "core/Log.h"
#include "realtime/sync/RealtimePendingDeliverySync.h"

namespace Dravelin::PrivateChat {

using namespace Realtime;

namespace {

/// In the order of RealtimeConnectionState.
constexpr const char* StateNames[] = {"disconnected",       "connecting",  "signing in", "ready",
                                      "lost, trying again", "catching up", "closing"};

} // namespace

void ChatSessionCore::ListenToClient() {
    const auto on = [this](auto signal, auto slot) { connect(&m_client, signal, this, slot); };
    on(&RealtimeClient::connectionStateChanged, [this](RealtimeConnectionState state) {
        if (m_client.IsReady())
            m_problems.Tell("PrivateChat", m_address, {});
        m_problems.TellState("PrivateChat", StateNames[int(state)]);
        CheckIdentity();
        m_isCatchingUp |= m_client.IsReady();
        QueueEvent([](Scope) -> Task<> { co_return; });
    });
    on(&RealtimeClient::reconnectAttemptFailed,
       [this](const ReconnectAttemptInfo& attempt) { TellProblem(attempt.LastError); });
    on(&RealtimeClient::postReconnectSyncRequired, &ChatSessionCore::syncNeeded);
    on(&RealtimeClient::directMessageReceived, [this](const DirectMessageReceived& message) {
        QueueEvent([this, message](Scope scope) { return IncomingAsync(message, scope); });
    });
    on(&RealtimeClient::deliveryReceiptReceived, [this](const DeliveryReceiptReceived& receipt) {
        QueueEvent([this, receipt](Scope scope) -> Task<> {
            co_await scope(m_local.SaveDeliveredAsync(receipt.ConversationId, receipt.MessageId));
            m_delivered.insert(receipt.MessageId);
        });
    });
    on(&RealtimeClient::readReceiptReceived, [this](const ReadReceiptReceived& receipt) {
        QueueEvent([this, receipt](Scope scope) { return ReadReceiptAsync(receipt, scope); });
    });
    on(&RealtimeClient::messageEditedReceived, [this](const MessageEditedReceived& edit) {
        QueueEvent([this, edit](Scope scope) -> Task<> {
            const bool isApplied = m_store.ApplyMessageEdited(edit);
            co_await scope(m_local.ApplyLiveChangeAsync(
                {.ChangeType = RealtimeMessageType::MessageEditedReceived, .MessageEdited = edit}));
            if (!isApplied && IsIncomplete(edit.ConversationId))
                co_await LoadHistoryAsync(edit.ConversationId, {}, true, scope);
        });
    });
    on(&RealtimeClient::messageDeletedReceived, [this](const MessageDeletedReceived& deletion) {
        QueueEvent([this, deletion](Scope scope) -> Task<> {
            const bool isApplied = m_store.ApplyMessageDeleted(deletion);
            co_await scope(m_local.ApplyLiveChangeAsync(
                {.ChangeType = RealtimeMessageType::MessageDeletedReceived, .MessageDeleted = deletion}));
            if (!isApplied && IsIncomplete(deletion.ConversationId))
                co_await LoadHistoryAsync(deletion.ConversationId, {}, true, scope);
        });
    });
    on(&RealtimeClient::conversationArchivedReceived, [this](const ConversationArchivedReceived& archive) {
        QueueEvent([this, archive](Scope scope) { return ArchivedAsync(archive, scope); });
    });
    on(&RealtimeClient::conversationPermissionsChangedReceived, [this](const ConversationStateChangeItem& change) {
        QueueEvent([this, change](Scope scope) -> Task<> {
            co_await scope(m_session.ApplyConversationPermissionsChangedAsync(change, scope.Token()));
            if (change.ConversationId == m_selected && !CanRead(m_selected))
                Select(0, false);
        });
    });
}

bool ChatSessionCore::IsIncomplete(qint64 conversationId) {
    return conversationId == m_selected && m_store.GetOrCreateConversation(conversationId).RequiresHistoryReload;
}

void ChatSessionCore::TellProblem(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const RealtimeProtocolErrorException&) {
        m_problems.Tell("PrivateChat", m_address, "It refuses the sign-in.");
    } catch (const std::exception& problem) {
        m_problems.Tell("PrivateChat", m_address, problem.what());
    }
}

/// Before anything is sent or applied on that link.
void ChatSessionCore::CheckIdentity() {
    if (m_client.IsReady() && m_client.AuthenticatedUserId() != UserId)
        Cancel();
}

bool ChatSessionCore::IsAcceptable(const DirectMessageReceived& message) const {
    const bool isWhole = message.ConversationId >= 1 && message.MessageId >= 1 && message.ConversationSequence >= 1 &&
                         message.SenderUserId >= 1 && message.RecipientUserId >= 1 && message.DeliveryId >= 0 &&
                         message.Payload.size() <= ChatMediaText::MaximumBytes;
    const qint64 ownerId = message.DeliveryId >= 1 ? message.RecipientUserId : message.SenderUserId;
    return isWhole && ownerId == UserId;
}

Task<> ChatSessionCore::IncomingAsync(DirectMessageReceived message, Scope scope) {
    if (!IsAcceptable(message))
        throw std::runtime_error("CHAT_MESSAGE_IDENTITY_INVALID");
    const qint64 id = message.ConversationId;
    const bool isKnown = co_await scope(m_local.ContainsMessageAsync(message.MessageId));
    co_await scope(m_local.SaveMessagesAsync({message}));
    m_store.ApplyDirectMessage(message);
    UpdateActivity(message);
    if (message.DeliveryId >= 1)
        Forget(AcknowledgeAsync(message));
    CloseGap();
    std::exception_ptr failure;
    try {
        if (!m_summaries.contains(id))
            co_await ListAllAsync(scope);
    } catch (...) {
        // The player is told of the message all the same.
        scope.ThrowIfOver();
        failure = std::current_exception();
    }
    const RealtimeConversationState* state = m_store.Find(id);
    if (!isKnown && message.SenderUserId != UserId && !message.DeletedAtUnixMs && CanRead(id) &&
        state->LastReadSequence < message.ConversationSequence && state->UnreadCount().value_or(0) > 0)
        emit newIncoming();
    TrimInactiveMessages();
    if (failure)
        std::rethrow_exception(failure);
}

void ChatSessionCore::CloseGap() {
    RealtimeConversationState* open = m_store.Find(m_selected);
    if (open && open->HasGap() && !std::exchange(m_isCatchingUp, true))
        emit syncNeeded();
}

Task<> ChatSessionCore::AcknowledgeAsync(DirectMessageReceived message) {
    const Scope scope(this, m_stop.Token());
    try {
        co_await RealtimePendingDeliverySync::AcknowledgeAsync(m_client, message, scope);
    } catch (const RealtimeClientException&) {
        // The next catch-up is offered it again.
    }
}

Task<> ChatSessionCore::ReadReceiptAsync(ReadReceiptReceived receipt, Scope scope) {
    m_store.ApplyReadReceipt(receipt);
    if (receipt.ReaderUserId != UserId) {
        co_await scope(m_local.SavePeerReadAsync(receipt));
        qint64& mark = m_peerReads[receipt.ConversationId];
        mark = std::max(mark, receipt.UpToSequence);
    }
    co_await SaveStateAsync(receipt.ConversationId, scope);
}

Task<> ChatSessionCore::ArchivedAsync(ConversationArchivedReceived archive, Scope scope) {
    const qint64 id = archive.ConversationId;
    m_store.ApplyConversationUnread(id, archive.UnreadCount, archive.UnreadRevision);
    const bool isHidden = m_store.ApplyConversationArchive(id, archive.ArchivedThroughSequence);
    co_await scope(m_local.SaveUnreadCountAsync(id, archive.UnreadCount, archive.UnreadRevision));
    co_await scope(m_local.ArchiveConversationAsync(id, archive.ArchivedThroughSequence, archive.ArchivedAtUnixMs));
    if (!isHidden)
        co_return;
    m_summaries.remove(id);
    if (id == m_selected)
        Select(0, false);
}

} // namespace Dravelin::PrivateChat
