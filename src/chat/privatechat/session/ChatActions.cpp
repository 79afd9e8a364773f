#include "chat/privatechat/session/ChatMediaText.h"
#include "chat/privatechat/session/ChatSessionCore.h"
#include "core/Time.h"

namespace Dravelin::PrivateChat {

using namespace Realtime;

int ChatSessionCore::LongestPayload() const {
    return m_client.Auth() ? m_client.Auth()->MaxPayloadBytes : ChatMediaText::MaximumBytes;
}

Task<> ChatSessionCore::SendAsync(qint64 conversationId, QString text, QUuid messageId) {
    if (!CanSend(conversationId))
        throw RealtimeProtocolErrorException({.Code = ErrorCodes::ConversationNotAllowed});
    m_leaving.append({.ClientMessageId = messageId.toString(QUuid::WithoutBraces),
                      .ConversationId = conversationId,
                      .RecipientUserId = m_summaries[conversationId].PeerUserId,
                      .ContentType = MessageContentType::Text,
                      .Payload = ChatMediaText::Encode(text, LongestPayload()),
                      .CreatedAtUnixMs = Time::UtcNow().toMSecsSinceEpoch()});
    // Not all is published anew: what the service has just accepted still counts as waiting, too.
    if (conversationId == m_selected) {
        m_snapshot.Messages.append(Waiting(m_leaving.last()));
        ++m_snapshot.Revision;
        emit changed();
    }
    return DeliverAsync(m_leaving.last());
}

Task<> ChatSessionCore::DeliverAsync(LocalPendingOutgoingMessage message) {
    const Scope scope(this, m_stop.Token());
    const QString id = message.ClientMessageId;
    std::optional<QueuedMessage> queued;
    try {
        // The user may quit before its turn comes.
        queued = co_await scope(m_local.QueueOutgoingAsync(message));
        m_pending.append(queued->Message);
    } catch (const DatabaseError&) {
    }
    m_leaving.removeIf([&](const LocalPendingOutgoingMessage& other) { return other.ClientMessageId == id; });
    co_await Run([&, this](Scope turn) -> Task<> {
        // Behind others it goes when they do. Those are not tried again for each new one, which would use up their
        // attempts.
        if (queued && !queued->IsNext)
            co_return;
        if (queued)
            co_return co_await FlushMessageAsync(id, message.ConversationId, turn);
        // On a full disk it may still go at once.
        try {
            co_await turn(m_session.SendOrQueueMessageAsync(message.ConversationId, message.RecipientUserId, QUuid(id),
                                                            message.ContentType, message.Payload));
        } catch (...) {
            turn.ThrowIfOver();
            emit returned(message.ConversationId, ChatMediaText::Decode(message.Payload), QUuid(id));
            throw;
        }
    });
}

Task<> ChatSessionCore::FlushAsync() {
    return Run([this](Scope scope) -> Task<> { co_await FlushInTurnAsync({}, scope); });
}

Task<QList<OfflineOutgoingFailure>> ChatSessionCore::FlushInTurnAsync(std::optional<qint64> conversationId,
                                                                      Scope scope) {
    QList<OfflineOutgoingFailure> failures;
    bool hasMore = m_client.IsReady();
    while (hasMore) {
        const OfflineOutgoingRetryResult result =
            co_await scope(m_session.FlushQueueAsync(conversationId, scope.Token()));
        for (const DirectMessageReceived& message : result.AcceptedMessages) {
            UpdateActivity(message);
            // It was archived on another device meanwhile, and is back now.
            if (!m_summaries.contains(message.ConversationId))
                QueueEvent([this](Scope turn) { return ListAllAsync(turn); });
        }
        // What the service has put off is not asked for again at once.
        hasMore = result.HasMore && std::ranges::none_of(result.Failures, &OfflineOutgoingFailure::Retryable);
        failures += result.Failures;
    }
    co_return failures;
}

Task<> ChatSessionCore::FlushMessageAsync(QString clientMessageId, std::optional<qint64> conversationId, Scope scope) {
    const QList<OfflineOutgoingFailure> failures = co_await FlushInTurnAsync(conversationId, scope);
    for (const OfflineOutgoingFailure& failure : failures) {
        if (failure.ClientMessageId == clientMessageId && !failure.Retryable)
            throw RealtimeProtocolErrorException({.Code = failure.ErrorCode});
    }
}

RealtimeCachedMessage ChatSessionCore::OwnMessage(qint64 conversationId, qint64 messageId) {
    const RealtimeCachedMessage* message =
        CanSend(conversationId) ? m_store.Find(conversationId)->Find(messageId) : nullptr;
    if (!message || message->SenderUserId != UserId || message->IsDeleted())
        throw std::runtime_error("CHAT_MESSAGE_ACTION_DENIED");
    return *message;
}

/// A change that fails may have been made all the same. The service tells only the others of it, so a catch-up has to
/// show it here.
Task<> ChatSessionCore::RunChange(Body change) {
    return Run([this, change = std::move(change)](Scope scope) -> Task<> {
        try {
            co_await change(scope);
        } catch (...) {
            scope.ThrowIfOver();
            emit syncNeeded();
            throw;
        }
    });
}

Task<> ChatSessionCore::EditAsync(qint64 conversationId, qint64 messageId, int version, QString text) {
    const RealtimeCachedMessage message = OwnMessage(conversationId, messageId);
    const QByteArray payload = ChatMediaText::Encode(text, LongestPayload());
    return RunChange([=, this](Scope scope) -> Task<> {
        // It was carried out before, and only the answer was lost.
        if (message.Version > version && message.Payload == payload)
            co_return;
        const MessageEditResult answer = co_await scope(m_client.EditMessageAsync(
            conversationId, messageId, version, MessageContentType::Text, payload, scope.Token()));
        const MessageEditedReceived edit{.ConversationId = conversationId,
                                         .MessageId = messageId,
                                         .ConversationSequence = message.ConversationSequence,
                                         .EditorUserId = UserId,
                                         .Version = answer.Version,
                                         .ContentType = MessageContentType::Text,
                                         .Payload = payload,
                                         .EditedAtUnixMs = answer.EditedAtUnixMs};
        m_store.ApplyMessageEdited(edit);
        co_await scope(m_local.ApplyLiveChangeAsync(
            {.ChangeType = RealtimeMessageType::MessageEditedReceived, .MessageEdited = edit}));
    });
}

Task<> ChatSessionCore::DeleteAsync(qint64 conversationId, qint64 messageId, int version) {
    OwnMessage(conversationId, messageId);
    return RunChange([=, this](Scope scope) { return DeleteInTurnAsync(conversationId, messageId, version, scope); });
}

Task<> ChatSessionCore::DeleteInTurnAsync(qint64 conversationId, qint64 messageId, int version, Scope scope) {
    const MessageDeleteResult answer =
        co_await scope(m_client.DeleteMessageAsync(conversationId, messageId, version, scope.Token()));
    const MessageDeletedReceived deletion{.ConversationId = conversationId,
                                          .MessageId = messageId,
                                          .DeletedByUserId = UserId,
                                          .Version = answer.Version,
                                          .DeletedAtUnixMs = answer.DeletedAtUnixMs};
    // The conversation may be closed by now.
    RealtimeConversationState* state = m_store.Find(conversationId);
    if (RealtimeCachedMessage* message = state ? state->Find(messageId) : nullptr)
        message->ApplyDelete(deletion);
    co_await scope(m_local.ApplyLiveChangeAsync(
        {.ChangeType = RealtimeMessageType::MessageDeletedReceived, .MessageDeleted = deletion}));
}

Task<> ChatSessionCore::ResendAsync(QUuid messageId) {
    return Run([this, id = messageId.toString(QUuid::WithoutBraces)](Scope scope) -> Task<> {
        co_await scope(m_local.RetryOutgoingAsync(id));
        co_await FlushMessageAsync(id, {}, scope);
    });
}

Task<> ChatSessionCore::DiscardAsync(qint64 conversationId, QUuid messageId) {
    return RunChange([=, this](Scope scope) -> Task<> {
        const qint64 sent =
            co_await scope(m_local.RemovePendingOutgoingAsync(messageId.toString(QUuid::WithoutBraces)));
        // It has gone out since the user saw it wait or fail.
        if (sent > 0)
            co_return co_await DeleteInTurnAsync(conversationId, sent, 1, scope);
        // Perhaps the service has it all the same, and only the answer was lost: then it shows again, as sent.
        emit syncNeeded();
    });
}

Task<> ChatSessionCore::MarkReadAsync(qint64 conversationId, qint64 sequence) {
    return Run([=, this](Scope scope) -> Task<> {
        RealtimeConversationState* state = m_store.Find(conversationId);
        if (!m_client.IsReady() || conversationId != m_selected || !CanRead(conversationId))
            co_return;
        CloseGap();
        const qint64 through = std::min(sequence, state->WholeThrough());
        if (state->LastReadSequence >= through || state->LastMessageSequence < through)
            co_return;
        const ReadUpToResult answer = co_await scope(m_client.ReadUpToAsync(conversationId, through, scope.Token()));
        // A service may leave out the user's own messages, and need not be asked again.
        m_store.ApplyReadReceipt({conversationId, UserId, std::max(answer.LastReadSequence, through),
                                  answer.ReadAtUnixMs, answer.UnreadCount, answer.UnreadRevision});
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
        // What has failed there would bring it back when it leaves after all.
        co_await scope(m_local.RemoveFailedOutgoingAsync(conversationId));
    });
}

} // namespace Dravelin::PrivateChat
