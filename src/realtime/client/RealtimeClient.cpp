#include "realtime/client/RealtimeClient.h"

#include "transport/websocket/WebSocket.h"

#include <QMetaMethod>
#include <QPointer>
#include <QRandomGenerator>

namespace Dravelin::Realtime {
namespace {

using enum RealtimeConnectionState;

constexpr qsizetype MaximumMessageBytes = 64 * 1024 * 1024;

qint64 UnixMs() {
    return Time::UtcNow().toMSecsSinceEpoch();
}

std::exception_ptr Problem(const QString& text) {
    return std::make_exception_ptr(RealtimeClientException(text.toStdString()));
}

/// Trying again would bring the same answer.
bool IsFinal(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const RealtimeProtocolErrorException& refusal) {
        return !refusal.Error.Retryable;
    } catch (...) {
        return false;
    }
}

} // namespace

RealtimeClient::RealtimeClient(RealtimeClientOptions options) : m_options(std::move(options)) {}

RealtimeClient::~RealtimeClient() {
    DropLink(Problem("Realtime client disconnected."));
}

void RealtimeClient::SetState(RealtimeConnectionState state) {
    if (std::exchange(m_state, state) != state)
        emit connectionStateChanged(state);
}

Task<AuthResult> RealtimeClient::ConnectAsync(QString serverUri, QString token, QString username,
                                              CancellationToken cancellation) {
    if (serverUri.isEmpty())
        throw std::invalid_argument("serverUri");
    if (token.isEmpty())
        throw std::invalid_argument("Token is required.");
    if (m_state != Disconnected)
        throw std::logic_error("Client is already connected or connecting.");
    const Scope attempt = m_attempt.Begin(std::move(cancellation));
    const auto giveUp = attempt.AtEnd([this] {
        if (IsReady())
            return;
        m_account.reset();
        DropLink(Problem("Realtime connection closed."));
        SetState(Disconnected);
    });
    m_account = {serverUri, token, username};
    co_return co_await attempt(SignInAsync(attempt));
}

Task<AuthResult> RealtimeClient::SignInAsync(Scope attempt) {
    SetState(Connecting);
    attempt.ThrowIfOver();
    const Completion<> isOpen = m_isOpen = {};
    m_link = OpenWebSocket({.url = m_account->serverUri,
                            .format = WebSocketOptions::Binary,
                            .maxMessageBytes = MaximumMessageBytes,
                            .certificateHandler = m_options.CertificateHandler},
                           [this](const MessageChannel::Event& event) { HandleLink(event); });
    Timer limit;
    if (m_options.ConnectTimeout > 0)
        limit.Start(m_options.ConnectTimeout, [isOpen] {
            isOpen.TryFail(std::make_exception_ptr(RealtimeTimeoutException("Realtime connect timed out.")));
        });
    co_await attempt(isOpen);
    limit.Stop();

    SetState(Authenticating);
    attempt.ThrowIfOver();
    const AuthRequest request{.Token = m_account->token,
                              .DeviceId = m_options.DeviceId,
                              .ClientVersion = m_options.ClientVersion,
                              .Platform = m_options.Platform,
                              .Username = m_account->username};
    const AuthResult auth = co_await attempt(AskAsync(request, m_options.RequestTimeout, attempt.Token()));
    if (!m_link)
        throw RealtimeClientException("Realtime connection closed.");
    m_auth = auth;
    Forget(BeatAsync(m_heartbeat.Begin({})));
    SetState(Ready);
    co_return auth;
}

void RealtimeClient::Disconnect() {
    if (m_state == Disconnected)
        return;
    m_attempt.End();
    m_account.reset();
    const QPointer self(this);
    SetState(Closing);
    if (self)
        DropLink(Problem("Realtime client disconnected."));
    if (self)
        SetState(Disconnected);
}

void RealtimeClient::HandleLink(const MessageChannel::Event& event) {
    switch (event.kind) {
        using enum MessageChannel::Event::Kind;
    case Connected: m_isOpen.TrySet(); return;
    case Received: try { return HandleEnvelope(DeserializeEnvelope(event.message));
        } catch (const DecodeError&) {
            return LoseLink(std::current_exception());
        }
    case Sent: return;
    case Closed: return LoseLink(nullptr);
    case Failed: return LoseLink(Problem(event.error));
    }
}

void RealtimeClient::HandleEnvelope(const RealtimeEnvelope& envelope) {
    if (envelope.Version != RealtimeProtocolVersion::Current) {
        emit errorReceived({.Code = ErrorCodes::UnsupportedVersion,
                            .Message = "Unsupported realtime protocol version.",
                            .RequestId = envelope.RequestId});
        return;
    }
    if (const auto request = m_pending.value(envelope.RequestId.value_or(QString()))) {
        // A refusal that cannot be read costs the link, and the request fails with it.
        const auto refusal = envelope.Type == RealtimeMessageType::Error
                                 ? DeserializePayload<ErrorResponse>(envelope.Payload)
                                 : ErrorResponse();
        m_pending.remove(*envelope.RequestId);
        if (envelope.Type == request->expected)
            request->answer.TrySet(envelope.Payload);
        else if (envelope.Type == RealtimeMessageType::Error)
            request->answer.TryFail(std::make_exception_ptr(RealtimeProtocolErrorException(refusal)));
        else
            request->answer.TryFail(Problem(QString("Unexpected response type %1 for request %2.")
                                                .arg(NameOf(envelope.Type), *envelope.RequestId)));
        return;
    }
    const QByteArray& payload = envelope.Payload;
    switch (envelope.Type) {
    case RealtimeMessageType::DirectMessageReceived: return Push(payload, &RealtimeClient::directMessageReceived);
    case RealtimeMessageType::DeliveryReceiptReceived: return Push(payload, &RealtimeClient::deliveryReceiptReceived);
    case RealtimeMessageType::ReadReceiptReceived: return Push(payload, &RealtimeClient::readReceiptReceived);
    case RealtimeMessageType::MessageEditedReceived: return Push(payload, &RealtimeClient::messageEditedReceived);
    case RealtimeMessageType::MessageDeletedReceived: return Push(payload, &RealtimeClient::messageDeletedReceived);
    case RealtimeMessageType::ConversationArchivedReceived:
        return Push(payload, &RealtimeClient::conversationArchivedReceived);
    case RealtimeMessageType::ConversationPermissionsChangedReceived:
        return Push(payload, &RealtimeClient::conversationPermissionsChangedReceived);
    case RealtimeMessageType::Error: return Push(payload, &RealtimeClient::errorReceived);
    case RealtimeMessageType::ServerNotice: return Push(payload, &RealtimeClient::serverNoticeReceived);
    // An answer that came too late, or something newer than this client.
    default: return;
    }
}

template <class T>
void RealtimeClient::Push(const QByteArray& payload, void (RealtimeClient::*signal)(const T&)) {
    if (isSignalConnected(QMetaMethod::fromSignal(signal)))
        emit(this->*signal)(DeserializePayload<T>(payload));
}

void RealtimeClient::DropLink(std::exception_ptr reason) {
    m_heartbeat.End();
    m_link.reset();
    m_isOpen.TryFail(reason);
    for (const auto& request : std::exchange(m_pending, {}))
        request->answer.TryFail(reason);
}

void RealtimeClient::LoseLink(std::exception_ptr reason) {
    const std::exception_ptr closed = Problem("Realtime connection closed.");
    const std::exception_ptr failure = reason ? reason : closed;
    const bool wasReady = IsReady();
    // The refusal of a heartbeat must not pass for that of another request.
    DropLink(wasReady && IsRefusal(failure) ? closed : failure);
    // Whoever is connecting learns it from what failed.
    if (!wasReady)
        return;
    if (m_options.AutoReconnect)
        return Forget(ReconnectAsync(failure, m_attempt.Begin({})));
    m_account.reset();
    const QPointer self(this);
    SetState(Disconnected);
    if (self && reason)
        emit connectionClosed(reason);
}

Task<> RealtimeClient::ReconnectAsync(std::exception_ptr reason, Scope run) {
    SetState(Reconnecting);
    run.ThrowIfOver();
    emit connectionLost(reason);
    for (int attempt = 1; attempt <= m_options.MaxReconnectAttempts.value_or(attempt); ++attempt) {
        run.ThrowIfOver();
        ReconnectAttemptInfo info{attempt, CalculateReconnectDelay(attempt), reason};
        emit reconnectAttemptStarted(info);
        run.ThrowIfOver();
        if (info.Delay > 0)
            co_await Delay(info.Delay, run.Token());
        try {
            co_await run(SignInAsync(run));
            emit reconnected();
            run.ThrowIfOver();
            emit postReconnectSyncRequired();
            co_return;
        } catch (...) {
            reason = info.LastError = std::current_exception();
        }
        run.ThrowIfOver();
        DropLink(reason);
        if (IsFinal(reason))
            break;
        SetState(Reconnecting);
        run.ThrowIfOver();
        emit reconnectAttemptFailed(info);
    }
    run.ThrowIfOver();
    m_account.reset();
    SetState(Disconnected);
    run.ThrowIfOver();
    emit reconnectExhausted();
}

double RealtimeClient::CalculateReconnectDelay(int attempt) const {
    const double initial = std::max(0.0, m_options.ReconnectInitialDelay);
    const double highest = m_options.ReconnectMaxDelay > 0 ? m_options.ReconnectMaxDelay : initial;
    // The power stays small enough never to overflow.
    const double delay = std::min(std::exp2(std::clamp(attempt - 1, 0, 60)) * initial, highest);
    const double jitter = std::max(0.0, m_options.ReconnectJitterRatio);
    return std::max(0.0, delay + delay * jitter * (2 * QRandomGenerator::global()->generateDouble() - 1));
}

Task<> RealtimeClient::BeatAsync(Scope link) {
    while (m_options.EnableHeartbeat && m_options.HeartbeatInterval > 0 && m_options.HeartbeatTimeout > 0) {
        co_await Delay(m_options.HeartbeatInterval, link.Token());
        std::exception_ptr failure;
        try {
            co_await link(AskAsync(PingMessage{UnixMs()}, m_options.HeartbeatTimeout, link.Token()));
        } catch (...) {
            failure = std::current_exception();
        }
        link.ThrowIfOver();
        if (failure)
            co_return LoseLink(failure);
    }
}

Completion<QByteArray> RealtimeClient::Send(const RealtimeEnvelope& request, double limit) {
    if (!m_link)
        throw RealtimeClientException("Realtime WebSocket is not open.");
    const QString id = *request.RequestId;
    const auto pending = std::make_shared<PendingRequest>();
    pending->expected = RealtimeMessageType(qToUnderlying(request.Type) + 1);
    if (limit > 0)
        pending->limit.Start(limit, [this, id, type = request.Type] {
            if (const auto late = m_pending.take(id))
                late->answer.TryFail(std::make_exception_ptr(RealtimeTimeoutException(
                    QString("Realtime request timed out: %1.").arg(NameOf(type)).toStdString())));
        });
    m_pending[id] = pending;
    m_link->Send(SerializeEnvelope(request));
    return pending->answer;
}

template <class Request>
Task<typename Request::Answer> RealtimeClient::AskAsync(Request request, double limit, CancellationToken token) {
    const QString id = QUuid::createUuid().toString(QUuid::Id128);
    const Completion<QByteArray> answer = Send(CreateEnvelope(Request::Type, id, UnixMs(), request), limit);
    const auto forget = qScopeGuard([self = QPointer(this), id] {
        if (self)
            self->m_pending.remove(id);
    });
    co_return DeserializePayload<typename Request::Answer>(co_await WaitOrCancel(answer, std::move(token)));
}

template <class Request>
Task<typename Request::Answer> RealtimeClient::RequestAsync(Request request, CancellationToken token) {
    if (!IsReady())
        throw RealtimeClientException("Realtime client is not ready.");
    return AskAsync(std::move(request), m_options.RequestTimeout, std::move(token));
}

Task<ConversationEnsureResult> RealtimeClient::EnsureDirectConversationAsync(qint64 targetUserId,
                                                                             CancellationToken token) {
    return RequestAsync(ConversationEnsureRequest{targetUserId}, token);
}

Task<ReadUpToResult> RealtimeClient::ReadUpToAsync(qint64 conversationId, qint64 upToSequence,
                                                   CancellationToken token) {
    return RequestAsync(ReadUpToRequest{conversationId, upToSequence}, token);
}

Task<MessageEditResult> RealtimeClient::EditMessageAsync(qint64 conversationId, qint64 messageId, int expectedVersion,
                                                         MessageContentType newContentType, QByteArray newPayload,
                                                         CancellationToken token) {
    return RequestAsync(MessageEditRequest{conversationId, messageId, expectedVersion, newContentType, newPayload},
                        token);
}

Task<MessageDeleteResult> RealtimeClient::DeleteMessageAsync(qint64 conversationId, qint64 messageId,
                                                             int expectedVersion, CancellationToken token) {
    return RequestAsync(MessageDeleteRequest{conversationId, messageId, expectedVersion}, token);
}

Task<PongMessage> RealtimeClient::PingAsync(CancellationToken token) {
    return RequestAsync(PingMessage{UnixMs()}, token);
}

Task<ConversationListResult> RealtimeClient::GetConversationsAsync(std::optional<qint64> beforeActivityUnixMs,
                                                                   std::optional<qint64> beforeConversationId,
                                                                   int limit, CancellationToken token) {
    return RequestAsync(ConversationListRequest{beforeActivityUnixMs, beforeConversationId, limit}, token);
}

Task<SyncPendingResult> RealtimeClient::SyncPendingAsync(int limit, CancellationToken token) {
    return RequestAsync(SyncPendingRequest{limit}, token);
}

Task<DeliveryAckResult> RealtimeClient::AcknowledgeDeliveryAsync(qint64 deliveryId, qint64 messageId,
                                                                 CancellationToken token) {
    if (deliveryId < 1)
        throw std::out_of_range("Only persisted recipient deliveries can be acknowledged. Mirror messages use "
                                "DeliveryId = 0.");
    if (messageId < 1)
        throw std::out_of_range("messageId");
    return RequestAsync(DeliveryAckRequest{deliveryId, messageId}, token);
}

Task<DirectSendAccepted> RealtimeClient::SendDirectMessageAsync(qint64 conversationId, QUuid clientMessageId,
                                                                MessageContentType contentType, QByteArray payload,
                                                                CancellationToken token) {
    return RequestAsync(
        DirectSendRequest{conversationId, clientMessageId.toString(QUuid::WithoutBraces), contentType, payload}, token);
}

Task<DirectSendAccepted> RealtimeClient::SendTextMessageAsync(qint64 conversationId, QString text,
                                                              QUuid clientMessageId, CancellationToken token) {
    return SendDirectMessageAsync(conversationId, clientMessageId, MessageContentType::Text, text.toUtf8(), token);
}

Task<DirectSendAccepted> RealtimeClient::SendAssetMessageAsync(qint64 conversationId, AssetReferencePayload asset,
                                                               QUuid clientMessageId, MessageContentType contentType,
                                                               CancellationToken token) {
    return SendDirectMessageAsync(conversationId, clientMessageId, contentType, SerializePayload(asset), token);
}

Task<DirectSendAccepted> RealtimeClient::SendEmojiAsync(qint64 conversationId, AssetReferencePayload emoji,
                                                        QUuid clientMessageId, CancellationToken token) {
    return SendAssetMessageAsync(conversationId, emoji, clientMessageId, MessageContentType::Emoji, token);
}

Task<DirectSendAccepted> RealtimeClient::SendStickerAsync(qint64 conversationId, AssetReferencePayload sticker,
                                                          QUuid clientMessageId, CancellationToken token) {
    return SendAssetMessageAsync(conversationId, sticker, clientMessageId, MessageContentType::Sticker, token);
}

Task<ConversationChangesResult> RealtimeClient::GetConversationChangesAsync(qint64 conversationId, qint64 afterChangeId,
                                                                            int limit, CancellationToken token) {
    return RequestAsync(ConversationChangesRequest{conversationId, afterChangeId, limit}, token);
}

Task<ConversationStateChangesResult>
RealtimeClient::GetConversationStateChangesAsync(qint64 afterStateChangeId, int limit, CancellationToken token) {
    return RequestAsync(ConversationStateChangesRequest{afterStateChangeId, limit}, token);
}

Task<ConversationArchiveResult> RealtimeClient::ArchiveConversationAsync(qint64 conversationId,
                                                                         CancellationToken token) {
    return RequestAsync(ConversationArchiveRequest{conversationId}, token);
}

Task<ConversationHistoryResult> RealtimeClient::GetConversationHistoryAsync(qint64 conversationId,
                                                                            std::optional<qint64> beforeSequence,
                                                                            int limit, CancellationToken token) {
    return RequestAsync(ConversationHistoryRequest{conversationId, beforeSequence, limit}, token);
}

} // namespace Dravelin::Realtime
