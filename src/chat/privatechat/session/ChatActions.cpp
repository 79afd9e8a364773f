#include "chat/privatechat/session/ChatMediaText.h"
#include "chat/privatechat/session/ChatSessionCore.h"

namespace Dravelin::PrivateChat {

using namespace Realtime;

int ChatSessionCore::LongestPayload() const {
    return m_client.Auth() ? m_client.Auth()->MaxPayloadBytes : ChatMediaText::MaximumBytes;
}

Task<> ChatSessionCore::SendAsync(qint64 conversationId, QString text, QUuid messageId) {
    if (!CanSend(conversationId))
        throw RealtimeProtocolErrorException({.Code = ErrorCodes::ConversationNotAllowed});
    const QByteArray payload = ChatMediaText::Encode(text, LongestPayload());
    const qint64 recipientId = m_summaries[conversationId].PeerUserId;
    return Run([=, this, version = m_selectionVersion](Scope scope) -> Task<> {
        std::exception_ptr refusal;
        QString code;
        try {
            const RealtimeSendResult result = co_await scope(m_session.SendOrQueueMessageAsync(
                conversationId, recipientId, messageId, MessageContentType::Text, payload));
            if (result.IsAccepted())
                UpdateActivity(*result.AcceptedMessage);
            // It was archived on another device meanwhile, and is back now.
            if (result.IsAccepted() && !m_summaries.contains(conversationId))
                QueueEvent([this](Scope turn) { return ListAllAsync(turn); });
        } catch (const RealtimeProtocolErrorException& error) {
            refusal = std::current_exception();
            code = error.Error.Code;
        }
        if (refusal && version == m_selectionVersion)
            std::rethrow_exception(refusal);
        // The writer no longer looks, and finds it as a message that has failed.
        if (refusal) {
            const QString id = messageId.toString(QUuid::WithoutBraces);
            co_await scope(m_local.QueueOutgoingAsync({.ClientMessageId = id,
                                                       .ConversationId = conversationId,
                                                       .RecipientUserId = recipientId,
                                                       .ContentType = MessageContentType::Text,
                                                       .Payload = payload}));
            co_await scope(m_local.MarkPendingOutgoingFailedAsync(id, code, false));
        }
    });
}

Task<> ChatSessionCore::FlushAsync() {
    return Run([this](Scope scope) -> Task<> { co_await FlushInTurnAsync(scope); });
}

Task<QList<OfflineOutgoingFailure>> ChatSessionCore::FlushInTurnAsync(Scope scope) {
    QList<OfflineOutgoingFailure> failures;
    bool hasMore = m_client.IsReady();
    while (hasMore) {
        const OfflineOutgoingRetryResult result =
            co_await scope(m_session.FlushPendingOutgoingAsync({}, scope.Token()));
        for (const DirectMessageReceived& message : result.AcceptedMessages)
            UpdateActivity(message);
        // What the service has put off is not asked for again at once.
        hasMore = result.HasMore && std::ranges::none_of(result.Failures, &OfflineOutgoingFailure::Retryable);
        failures += result.Failures;
    }
    co_return failures;
}

RealtimeCachedMessage ChatSessionCore::OwnMessage(qint64 conversationId, qint64 messageId) {
    const RealtimeCachedMessage* message =
        CanSend(conversationId) ? m_store.Find(conversationId)->Find(messageId) : nullptr;
    if (!message || message->SenderUserId != UserId || message->IsDeleted())
        throw std::runtime_error("CHAT_MESSAGE_ACTION_DENIED");
    return *message;
}

Task<> ChatSessionCore::EditAsync(qint64 conversationId, qint64 messageId, int version, QString text) {
    const RealtimeCachedMessage message = OwnMessage(conversationId, messageId);
    const QByteArray payload = ChatMediaText::Encode(text, LongestPayload());
    return Run([=, this](Scope scope) -> Task<> {
        // It was carried out before, and only the answer was lost.
        if (message.Version > version && message.Payload == payload)
            co_return;
        const MessageEditResult answer = co_await scope(m_client.EditMessageAsync(
            conversationId, messageId, version, MessageContentType::Text, payload, scope.Token()));
        m_store.ApplyMessageEdited({conversationId, messageId, message.ConversationSequence, UserId, answer.Version,
                                    MessageContentType::Text, payload, answer.EditedAtUnixMs});
        co_await SaveMessageAsync(conversationId, messageId, scope);
    });
}

Task<> ChatSessionCore::DeleteAsync(qint64 conversationId, qint64 messageId, int version) {
    const RealtimeCachedMessage message = OwnMessage(conversationId, messageId);
    return Run([=, this](Scope scope) -> Task<> {
        const MessageDeleteResult answer =
            co_await scope(m_client.DeleteMessageAsync(conversationId, messageId, version, scope.Token()));
        m_store.ApplyMessageDeleted(
            {conversationId, messageId, message.ConversationSequence, UserId, answer.Version, answer.DeletedAtUnixMs});
        co_await SaveMessageAsync(conversationId, messageId, scope);
    });
}

Task<> ChatSessionCore::ResendAsync(QUuid messageId) {
    return Run([this, id = messageId.toString(QUuid::WithoutBraces)](Scope scope) -> Task<> {
        co_await scope(m_local.RetryOutgoingAsync(id));
        const QList<OfflineOutgoingFailure> failures = co_await FlushInTurnAsync(scope);
        for (const OfflineOutgoingFailure& failure : failures) {
            if (failure.ClientMessageId == id && !failure.Retryable)
                throw RealtimeProtocolErrorException({.Code = failure.ErrorCode});
        }
    });
}

Task<> ChatSessionCore::DiscardAsync(QUuid messageId) {
    return Run([=, this](Scope scope) -> Task<> {
        co_await scope(m_local.RemovePendingOutgoingAsync(messageId.toString(QUuid::WithoutBraces)));
    });
}

Task<> ChatSessionCore::SaveMessageAsync(qint64 conversationId, qint64 messageId, Scope scope) {
    RealtimeConversationState* state = m_store.Find(conversationId);
    if (const RealtimeCachedMessage* message = state ? state->Find(messageId) : nullptr)
        co_await scope(m_local.SaveMessagesAsync({*message}));
}

Task<> ChatSessionCore::MarkReadAsync(qint64 conversationId, qint64 sequence) {
    return Run([=, this](Scope scope) -> Task<> {
        const RealtimeConversationState* state = m_store.Find(conversationId);
        if (!m_client.IsReady() || conversationId != m_selected || !CanRead(conversationId))
            co_return;
        CloseGap();
        const qint64 through = std::min(sequence, WholeThrough());
        if (state->LastReadSequence >= through || state->LastMessageSequence < through)
            co_return;
        const ReadUpToResult answer = co_await scope(m_client.ReadUpToAsync(conversationId, through, scope.Token()));
        m_store.ApplyReadReceipt({conversationId, UserId, answer.LastReadSequence, answer.ReadAtUnixMs,
                                  answer.UnreadCount, answer.UnreadRevision});
        co_await SaveStateAsync(conversationId, scope);
    });
}

Task<> ChatSessionCore::ArchiveAsync(qint64 conversationId) {
    return Run([=, this](Scope scope) -> Task<> {
        co_await scope(m_session.ArchiveConversationAsync(conversationId, scope.Token()));
        if (!m_store.IsConversationArchived(conversationId))
            co_return;
        m_summaries.remove(conversationId);
        if (conversationId == m_selected)
            Select(0, false);
    });
}

} // namespace Dravelin::PrivateChat
