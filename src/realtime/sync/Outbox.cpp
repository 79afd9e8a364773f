#include "realtime/sync/RealtimeSyncCoordinator.h"

#include "core/Log.h"
#include "realtime/client/RealtimeErrors.h"
#include "realtime/protocol/MessagePack.h"

namespace Dravelin::Realtime {
namespace {

LocalPendingOutgoingMessage Outgoing(qint64 conversationId, qint64 recipientUserId, const QUuid& clientMessageId,
                                     MessageContentType contentType, const QByteArray& payload) {
    if (conversationId < 1 || recipientUserId < 0)
        throw std::out_of_range(conversationId < 1 ? "conversationId" : "recipientUserId");
    if (clientMessageId.isNull())
        throw std::invalid_argument("clientMessageId is required.");
    return {.ClientMessageId = clientMessageId.toString(QUuid::WithoutBraces),
            .ConversationId = conversationId,
            .RecipientUserId = recipientUserId,
            .ContentType = contentType,
            .Payload = payload};
}

/// How a failure stands in the outbox, and whether another attempt may help.
OfflineOutgoingFailure FailureOf(const QString& clientMessageId, const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const RealtimeProtocolErrorException& refusal) {
        const QString& code = refusal.Error.Code;
        return {clientMessageId, code.isEmpty() ? "PROTOCOL_ERROR" : code, refusal.Error.Retryable};
    } catch (const RealtimeTimeoutException&) {
        return {clientMessageId, "RealtimeTimeoutException", true};
    } catch (...) {
        return {clientMessageId, "RealtimeClientException", true};
    }
}

/// The service has answered, and has not taken the message.
bool IsTurnedAway(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const RealtimeProtocolErrorException& refusal) {
        // Being asked too fast says nothing against the message.
        return refusal.Error.Code != ErrorCodes::RateLimited;
    } catch (const DecodeError&) {
        return true;
    } catch (...) {
        return false;
    }
}

} // namespace

Task<RealtimeSendResult> RealtimeSyncCoordinator::SendOrQueueMessageAsync(qint64 conversationId, qint64 recipientUserId,
                                                                          QUuid clientMessageId,
                                                                          MessageContentType contentType,
                                                                          QByteArray payload) {
    LocalPendingOutgoingMessage message =
        Outgoing(conversationId, recipientUserId, clientMessageId, contentType, payload);
    const Scope scope(this, {});
    RealtimeSendResult result{.ClientMessageId = clientMessageId};
    bool isStored = false;
    if (m_localStore) {
        std::exception_ptr failure;
        try {
            const auto queued = co_await scope(m_localStore->QueueOutgoingAsync(message));
            message = queued.Message;
            // Of one that was accepted before, the store has no text any more.
            message.Payload = payload;
            isStored = true;
            if (!queued.IsNext || !m_client.IsReady()) {
                result.Pending = message;
                result.QueueReason = m_client.IsReady() ? "earlier messages wait" : "client is offline";
                co_return result;
            }
        } catch (const DatabaseError&) {
            // A message that the full disk did not take may still go at once.
            failure = std::current_exception();
        }
        if (failure && !m_client.IsReady())
            std::rethrow_exception(failure);
    } else if (!m_client.IsReady()) {
        throw RealtimeClientException("Local store is required to queue outgoing messages.");
    }

    std::exception_ptr failure;
    try {
        result = co_await DeliverAsync(message, scope);
        if (isStored)
            co_await scope(
                m_localStore->MarkPendingOutgoingAcceptedAsync(message.ClientMessageId, *result.AcceptedMessage));
        co_return result;
    } catch (...) {
        failure = std::current_exception();
    }
    scope.ThrowIfOver();
    // One whose mark was not stored is sent again, and accepted as the same message.
    if (result.IsAccepted())
        co_return result;
    if (isStored && !IsRefusal(failure)) {
        result.Pending = message;
        result.QueueReason = FailureOf(message.ClientMessageId, failure).ErrorCode;
        co_return result;
    }
    if (isStored)
        co_await scope(m_localStore->RemovePendingOutgoingAsync(message.ClientMessageId));
    std::rethrow_exception(failure);
}

Task<LocalPendingOutgoingMessage>
RealtimeSyncCoordinator::QueueOutgoingMessageAsync(qint64 conversationId, qint64 recipientUserId, QUuid clientMessageId,
                                                   MessageContentType contentType, QByteArray payload,
                                                   qint64 createdAtUnixMs) {
    LocalPendingOutgoingMessage message =
        Outgoing(conversationId, recipientUserId, clientMessageId, contentType, payload);
    message.CreatedAtUnixMs = createdAtUnixMs;
    const Scope scope(this, {});
    co_return (co_await scope(LocalStore().QueueOutgoingAsync(message))).Message;
}

Task<RealtimeSendResult> RealtimeSyncCoordinator::DeliverAsync(LocalPendingOutgoingMessage message, Scope scope) {
    const DirectSendAccepted accepted = co_await scope(m_client.SendDirectMessageAsync(
        message.ConversationId, QUuid(message.ClientMessageId), message.ContentType, message.Payload, scope.Token()));
    if (accepted.MessageId < 1)
        throw DecodeError("The acceptance names no message.");
    const DirectMessageReceived sent{.ConversationId = accepted.ConversationId >= 1 ? accepted.ConversationId
                                                                                    : message.ConversationId,
                                     .MessageId = accepted.MessageId,
                                     .ConversationSequence = accepted.ConversationSequence,
                                     .SenderUserId = m_client.AuthenticatedUserId(),
                                     .RecipientUserId = message.RecipientUserId,
                                     .ContentType = message.ContentType,
                                     .Payload = message.Payload,
                                     .ServerTimestampUnixMs = accepted.ServerTimestampUnixMs,
                                     .Version = std::max(accepted.Version, 1)};
    m_store.ApplyDirectMessage(sent);
    RealtimeSendResult result{
        .ClientMessageId = QUuid(message.ClientMessageId), .Accepted = accepted, .AcceptedMessage = sent};
    if (m_localStore) {
        try {
            co_await scope(m_localStore->SaveMessagesAsync({sent}));
        } catch (const DatabaseError& error) {
            // The service has the message.
            Log::CurrentError("realtime");
            result.LocalPersistenceError = ErrorTypeName(error);
        }
    }
    co_return result;
}

Task<OfflineOutgoingRetryResult>
RealtimeSyncCoordinator::FlushPendingOutgoingAsync(std::optional<qint64> conversationId, CancellationToken token) {
    const Scope scope = BeginOnline(std::move(token));
    IRealtimeLocalStore& outbox = LocalStore();
    OfflineOutgoingRetryResult result;
    /// The conversations whose next message has to wait: nothing overtakes it.
    QSet<qint64> blocked;
    /// Each is tried once.
    qint64 last = 0;
    while (m_client.IsReady()) {
        if (result.AttemptedCount == m_options.OfflineOutgoingRetryLimit) {
            result.HasMore = true;
            break;
        }
        const auto next = co_await scope(outbox.TakeNextOutgoingAsync(conversationId, last, blocked));
        if (!next)
            break;
        last = next->CreatedAtUnixMs;
        ++result.AttemptedCount;
        RealtimeSendResult sent;
        std::exception_ptr error;
        try {
            if (QUuid(next->ClientMessageId).isNull())
                throw RealtimeProtocolErrorException({.Code = "INVALID_CLIENT_MESSAGE_ID"});
            sent = co_await DeliverAsync(*next, scope);
        } catch (...) {
            error = std::current_exception();
        }
        scope.ThrowIfOver();
        if (sent.IsAccepted()) {
            result.AddAccepted(*sent.Accepted, *sent.AcceptedMessage);
            co_await scope(outbox.MarkPendingOutgoingAcceptedAsync(next->ClientMessageId, *sent.AcceptedMessage));
            continue;
        }
        const OfflineOutgoingFailure failure = FailureOf(next->ClientMessageId, error);
        const bool isTurnedAway = IsTurnedAway(error);
        const int refusals = next->AttemptCount + isTurnedAway;
        co_await scope(outbox.MarkPendingOutgoingFailedAsync(failure.ClientMessageId, failure.ErrorCode,
                                                             failure.Retryable, refusals));
        result.Failures.append(failure);
        // Others pass what is always refused, but not what gets no answer: they would wait as long.
        if (failure.Retryable && !(isTurnedAway && refusals >= LocalPendingOutgoingMessage::MostRefusals))
            blocked.insert(next->ConversationId);
    }
    co_return result;
}

} // namespace Dravelin::Realtime
