#pragma once

#include "core/Scope.h"
#include "core/Time.h"
#include "realtime/client/IRealtimeSyncClient.h"
#include "realtime/client/RealtimeErrors.h"
#include "realtime/protocol/RealtimeEnvelope.h"
#include "transport/link/MessageChannel.h"

#include <QObject>

namespace Dravelin {
class PinnedCertificateHandler;
}

namespace Dravelin::Realtime {

/// Times are seconds. A limit of zero or less is none.
struct RealtimeClientOptions {
    double RequestTimeout = 10;
    double ConnectTimeout = 10;

    bool AutoReconnect = true;
    double ReconnectInitialDelay = 1;
    /// The longest delay, before the jitter.
    double ReconnectMaxDelay = 30;
    /// How far a delay may lie beside its value, in either direction.
    double ReconnectJitterRatio = 0.2;
    std::optional<int> MaxReconnectAttempts;

    bool EnableHeartbeat = true;
    /// 0 sends no pings either.
    double HeartbeatInterval = 20;
    double HeartbeatTimeout = 10;

    std::optional<QString> DeviceId;
    std::optional<QString> ClientVersion;
    std::optional<QString> Platform;
    /// When set it takes the place of the system's chain of trust. A server that it refuses never gets the token.
    std::shared_ptr<const PinnedCertificateHandler> CertificateHandler;
};

enum class RealtimeConnectionState { Disconnected, Connecting, Authenticating, Ready, Reconnecting, Syncing, Closing };

struct ReconnectAttemptInfo {
    int Attempt = 0;
    double Delay = 0;
    /// Why the attempt failed. As one starts, why the one before it did, or why the link was lost.
    std::exception_ptr LastError;
};

/// The one link of a signed-in user to the messaging service. It signs in, pings, and after a drop connects again by
/// itself; what was missed meanwhile is fetched by whoever hears `postReconnectSyncRequired`. Main thread only; the
/// socket has the I/O thread.
class RealtimeClient : public QObject, public IRealtimeSyncClient {
    Q_OBJECT

public:
    explicit RealtimeClient(RealtimeClientOptions options = {});
    /// Fails what waits for an answer.
    ~RealtimeClient() override;

    /// What is changed counts from its next use.
    RealtimeClientOptions& Options() { return m_options; }
    RealtimeConnectionState State() const { return m_state; }
    /// What the last sign-in has brought.
    const std::optional<AuthResult>& Auth() const { return m_auth; }
    bool IsReady() const override { return m_state == RealtimeConnectionState::Ready; }
    /// 0 before the first sign-in.
    qint64 AuthenticatedUserId() const override { return m_auth ? m_auth->UserId : 0; }

    /// Only when disconnected. One that fails is not tried again.
    Task<AuthResult> ConnectAsync(QString serverUri, QString token, QString username, CancellationToken cancellation);
    Task<AuthResult> ConnectAsync(QString serverUri, QString token, CancellationToken cancellation) {
        return ConnectAsync(serverUri, token, {}, cancellation);
    }
    void Disconnect();

    Task<ConversationEnsureResult> EnsureDirectConversationAsync(qint64 targetUserId, CancellationToken token);
    Task<ReadUpToResult> ReadUpToAsync(qint64 conversationId, qint64 upToSequence, CancellationToken token);
    Task<DirectSendAccepted> SendTextMessageAsync(qint64 conversationId, QString text, QUuid clientMessageId,
                                                  CancellationToken token);
    /// `contentType` is Emoji or Sticker.
    Task<DirectSendAccepted> SendAssetMessageAsync(qint64 conversationId, AssetReferencePayload asset,
                                                   QUuid clientMessageId, MessageContentType contentType,
                                                   CancellationToken token);
    Task<DirectSendAccepted> SendEmojiAsync(qint64 conversationId, AssetReferencePayload emoji, QUuid clientMessageId,
                                            CancellationToken token);
    Task<DirectSendAccepted> SendStickerAsync(qint64 conversationId, AssetReferencePayload sticker,
                                              QUuid clientMessageId, CancellationToken token);
    Task<MessageEditResult> EditMessageAsync(qint64 conversationId, qint64 messageId, int expectedVersion,
                                             MessageContentType newContentType, QByteArray newPayload,
                                             CancellationToken token);
    Task<MessageDeleteResult> DeleteMessageAsync(qint64 conversationId, qint64 messageId, int expectedVersion,
                                                 CancellationToken token);
    Task<PongMessage> PingAsync(CancellationToken token);

    Task<ConversationListResult> GetConversationsAsync(std::optional<qint64> beforeActivityUnixMs,
                                                       std::optional<qint64> beforeConversationId, int limit,
                                                       CancellationToken token) override;
    Task<SyncPendingResult> SyncPendingAsync(int limit, CancellationToken token) override;
    Task<DeliveryAckResult> AcknowledgeDeliveryAsync(qint64 deliveryId, qint64 messageId,
                                                     CancellationToken token) override;
    Task<DirectSendAccepted> SendDirectMessageAsync(qint64 conversationId, QUuid clientMessageId,
                                                    MessageContentType contentType, QByteArray payload,
                                                    CancellationToken token) override;
    Task<ConversationChangesResult> GetConversationChangesAsync(qint64 conversationId, qint64 afterChangeId, int limit,
                                                                CancellationToken token) override;
    Task<ConversationStateChangesResult> GetConversationStateChangesAsync(qint64 afterStateChangeId, int limit,
                                                                          CancellationToken token) override;
    Task<ConversationArchiveResult> ArchiveConversationAsync(qint64 conversationId, CancellationToken token) override;
    Task<ConversationHistoryResult> GetConversationHistoryAsync(qint64 conversationId,
                                                                std::optional<qint64> beforeSequence, int limit,
                                                                CancellationToken token) override;

    /// How long to wait before that attempt, which counts from 1.
    double CalculateReconnectDelay(int attempt) const;

signals:
    void connectionStateChanged(Dravelin::Realtime::RealtimeConnectionState state);
    /// For good: nothing tries to connect again.
    void connectionClosed(std::exception_ptr error);
    void connectionLost(std::exception_ptr reason);
    void reconnectAttemptStarted(const Dravelin::Realtime::ReconnectAttemptInfo& attempt);
    void reconnectAttemptFailed(const Dravelin::Realtime::ReconnectAttemptInfo& attempt);
    void reconnected();
    void reconnectExhausted();
    void postReconnectSyncRequired();

    void directMessageReceived(const Dravelin::Realtime::DirectMessageReceived& message);
    void deliveryReceiptReceived(const Dravelin::Realtime::DeliveryReceiptReceived& receipt);
    void readReceiptReceived(const Dravelin::Realtime::ReadReceiptReceived& receipt);
    void messageEditedReceived(const Dravelin::Realtime::MessageEditedReceived& edit);
    void messageDeletedReceived(const Dravelin::Realtime::MessageDeletedReceived& deletion);
    void conversationArchivedReceived(const Dravelin::Realtime::ConversationArchivedReceived& archive);
    void conversationPermissionsChangedReceived(const Dravelin::Realtime::ConversationStateChangeItem& change);
    void serverNoticeReceived(const Dravelin::Realtime::ServerNotice& notice);
    /// An error that answers no request.
    void errorReceived(const Dravelin::Realtime::ErrorResponse& error);

private:
    struct Account {
        QString serverUri;
        QString token;
        QString username;
    };
    struct PendingRequest {
        RealtimeMessageType expected;
        Completion<QByteArray> answer;
        Timer limit;
    };

    void SetState(RealtimeConnectionState state);
    /// Opens the link and signs in. Whatever ended it in between is thrown.
    Task<AuthResult> SignInAsync(Scope attempt);
    void HandleLink(const MessageChannel::Event& event);
    void HandleEnvelope(const RealtimeEnvelope& envelope);
    template <class T>
    void Push(const QByteArray& payload, void (RealtimeClient::*signal)(const T&));
    void DropLink(std::exception_ptr reason);
    /// The link has ended by itself, or no longer answers.
    void LoseLink(std::exception_ptr reason);
    Task<> ReconnectAsync(std::exception_ptr reason, Scope run);
    /// Pings until the link is gone.
    Task<> BeatAsync(Scope link);

    /// Only when signed in.
    template <class Request>
    Task<typename Request::Answer> RequestAsync(Request request, CancellationToken token);
    template <class Request>
    Task<typename Request::Answer> AskAsync(Request request, double limit, CancellationToken token);
    Completion<QByteArray> Send(const RealtimeEnvelope& request, double limit);

    RealtimeClientOptions m_options;
    RealtimeConnectionState m_state = RealtimeConnectionState::Disconnected;
    std::optional<AuthResult> m_auth;
    /// Whose link it is, for as long as one is wanted.
    std::optional<Account> m_account;
    std::unique_ptr<MessageChannel> m_link;
    Completion<> m_isOpen;
    QHash<QString, std::shared_ptr<PendingRequest>> m_pending;
    /// The connecting that is under way, for the first time or again.
    LoadScope m_attempt;
    LoadScope m_heartbeat;
};

} // namespace Dravelin::Realtime
