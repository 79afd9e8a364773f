#pragma once

#include "core/Record.h"
#include "realtime/protocol/MessageTypes.h"

#include <QByteArray>

// The records that the messages carry. Their fields travel in the order of the RECORD, which is therefore fixed.
//
// Ids begin at 1. A conversation numbers its messages by their ConversationSequence. What has a revision is replaced
// only by what has an equal or higher one. Times are UTC. A request names its type and the record that answers it.

namespace Dravelin::Realtime {

struct ErrorResponse {
    QString Code;
    QString Message;
    /// The same request may succeed later.
    bool Retryable = false;
    std::optional<QString> RequestId;
    RECORD(Code, Message, Retryable, RequestId)
};

struct AuthRequest {
    static constexpr auto Type = RealtimeMessageType::AuthRequest;
    using Answer = struct AuthResult;

    QString Token;
    std::optional<QString> DeviceId;
    std::optional<QString> ClientVersion;
    std::optional<QString> Platform;
    QString Username;
    RECORD(Token, DeviceId, ClientVersion, Platform, Username)
};

struct AuthResult {
    qint64 UserId = 0;
    QString SessionId;
    qint64 ServerTimeUnixMs = 0;
    int HeartbeatIntervalSeconds = 0;
    int MaxPayloadBytes = 0;
    RECORD(UserId, SessionId, ServerTimeUnixMs, HeartbeatIntervalSeconds, MaxPayloadBytes)
};

struct ConversationListRequest {
    static constexpr auto Type = RealtimeMessageType::ConversationListRequest;
    using Answer = struct ConversationListResult;

    /// The last summary of the page before.
    std::optional<qint64> BeforeActivityUnixMs;
    std::optional<qint64> BeforeConversationId;
    int Limit = 50;
    RECORD(BeforeActivityUnixMs, BeforeConversationId, Limit)
};

struct ConversationSummary {
    /// Two users who write to each other.
    static constexpr quint8 Direct = 1;

    qint64 ConversationId = 0;
    quint8 Type = 0;
    quint8 Status = 0;
    qint64 PeerUserId = 0;
    qint64 LastMessageSequence = 0;
    qint64 LastReadSequence = 0;
    std::optional<qint64> LastActivityUnixMs;
    bool CanSend = false;
    bool CanRead = false;
    quint8 RetentionMode = 0;
    std::optional<qint16> RetentionDays;
    /// The service keeps nothing up to here.
    qint64 PurgedThroughSequence = 0;
    std::optional<qint64> PurgedBeforeUnixMs;
    qint64 PermissionRevision = 0;
    std::optional<QString> DisplayName;
    qint64 DisplayNameRevision = 0;
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, Type, Status, PeerUserId, LastMessageSequence, LastReadSequence, LastActivityUnixMs, CanSend,
           CanRead, RetentionMode, RetentionDays, PurgedThroughSequence, PurgedBeforeUnixMs, PermissionRevision,
           DisplayName, DisplayNameRevision, UnreadCount, UnreadRevision)
};

struct ConversationListResult {
    QList<ConversationSummary> Conversations;
    bool HasMore = false;
    RECORD(Conversations, HasMore)
};

struct ConversationEnsureRequest {
    static constexpr auto Type = RealtimeMessageType::ConversationEnsureRequest;
    using Answer = struct ConversationEnsureResult;

    qint64 TargetUserId = 0;
    RECORD(TargetUserId)
};

/// The fields mean what they mean in a ConversationSummary.
struct ConversationEnsureResult {
    qint64 ConversationId = 0;
    qint64 PeerUserId = 0;
    qint64 LastMessageSequence = 0;
    qint64 LastReadSequence = 0;
    bool IsNew = false;
    bool CanSend = false;
    bool CanRead = false;
    quint8 Status = 0;
    quint8 RetentionMode = 0;
    std::optional<qint16> RetentionDays;
    std::optional<qint64> LastActivityUnixMs;
    qint64 PermissionRevision = 0;
    std::optional<QString> DisplayName;
    qint64 DisplayNameRevision = 0;
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, PeerUserId, LastMessageSequence, LastReadSequence, IsNew, CanSend, CanRead, Status,
           RetentionMode, RetentionDays, LastActivityUnixMs, PermissionRevision, DisplayName, DisplayNameRevision,
           UnreadCount, UnreadRevision)
};

/// A message as it is pushed, and as it stands in the pages of the history and of what is pending.
struct DirectMessageReceived {
    qint64 ConversationId = 0;
    qint64 MessageId = 0;
    /// To be acknowledged by its recipient; 0 on the sender's own copy.
    qint64 DeliveryId = 0;
    qint64 ConversationSequence = 0;
    qint64 SenderUserId = 0;
    qint64 RecipientUserId = 0;
    MessageContentType ContentType{};
    QByteArray Payload;
    qint64 ServerTimestampUnixMs = 0;
    /// Rises with each edit and with the deletion.
    int Version = 0;
    std::optional<qint64> EditedAtUnixMs;
    /// Marks a deleted message.
    std::optional<qint64> DeletedAtUnixMs;
    std::optional<qint64> DeletedByUserId;
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, MessageId, DeliveryId, ConversationSequence, SenderUserId, RecipientUserId, ContentType,
           Payload, ServerTimestampUnixMs, Version, EditedAtUnixMs, DeletedAtUnixMs, DeletedByUserId, UnreadCount,
           UnreadRevision)
};

struct ConversationHistoryRequest {
    static constexpr auto Type = RealtimeMessageType::ConversationHistoryRequest;
    using Answer = struct ConversationHistoryResult;

    qint64 ConversationId = 0;
    /// The page ends before it.
    std::optional<qint64> BeforeSequence;
    int Limit = 50;
    RECORD(ConversationId, BeforeSequence, Limit)
};

struct ConversationHistoryResult {
    qint64 ConversationId = 0;
    QList<DirectMessageReceived> Messages;
    bool HasMore = false;
    qint64 LastMessageSequence = 0;
    qint64 LastReadSequence = 0;
    std::optional<qint64> OldestAvailableSequence;
    qint64 PurgedThroughSequence = 0;
    std::optional<qint64> PurgedBeforeUnixMs;
    std::optional<QString> DisplayName;
    qint64 DisplayNameRevision = 0;
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, Messages, HasMore, LastMessageSequence, LastReadSequence, OldestAvailableSequence,
           PurgedThroughSequence, PurgedBeforeUnixMs, DisplayName, DisplayNameRevision, UnreadCount, UnreadRevision)
};

struct MessageEditedReceived {
    qint64 ConversationId = 0;
    qint64 MessageId = 0;
    qint64 ConversationSequence = 0;
    qint64 EditorUserId = 0;
    int Version = 0;
    MessageContentType ContentType{};
    QByteArray Payload;
    qint64 EditedAtUnixMs = 0;
    RECORD(ConversationId, MessageId, ConversationSequence, EditorUserId, Version, ContentType, Payload, EditedAtUnixMs)
};

struct MessageDeletedReceived {
    qint64 ConversationId = 0;
    qint64 MessageId = 0;
    qint64 ConversationSequence = 0;
    qint64 DeletedByUserId = 0;
    int Version = 0;
    qint64 DeletedAtUnixMs = 0;
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, MessageId, ConversationSequence, DeletedByUserId, Version, DeletedAtUnixMs, UnreadCount,
           UnreadRevision)
};

struct ReadReceiptReceived {
    qint64 ConversationId = 0;
    /// The user, on another device, or the peer.
    qint64 ReaderUserId = 0;
    qint64 UpToSequence = 0;
    qint64 ReadAtUnixMs = 0;
    /// How many messages the user has not read, whoever the reader is.
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, ReaderUserId, UpToSequence, ReadAtUnixMs, UnreadCount, UnreadRevision)
};

struct ConversationChangesRequest {
    static constexpr auto Type = RealtimeMessageType::ConversationChangesRequest;
    using Answer = struct ConversationChangesResult;

    qint64 ConversationId = 0;
    qint64 AfterChangeId = 0;
    int Limit = 100;
    RECORD(ConversationId, AfterChangeId, Limit)
};

/// An edit, a deletion or a read receipt, in the log of its conversation.
struct ConversationChangeItem {
    qint64 ChangeId = 0;
    /// The type of the message that pushes such a change. It tells which of the records below is there.
    RealtimeMessageType ChangeType{};
    qint64 OccurredAtUnixMs = 0;
    std::optional<MessageEditedReceived> MessageEdited;
    std::optional<MessageDeletedReceived> MessageDeleted;
    std::optional<ReadReceiptReceived> ReadReceipt;
    RECORD(ChangeId, ChangeType, OccurredAtUnixMs, MessageEdited, MessageDeleted, ReadReceipt)
};

struct ConversationChangesResult {
    qint64 ConversationId = 0;
    QList<ConversationChangeItem> Changes;
    bool HasMore = false;
    qint64 LastChangeId = 0;
    qint64 OldestAvailableChangeId = 0;
    qint64 LatestAvailableChangeId = 0;
    /// The log no longer reaches back to the cursor.
    bool IsCursorStale = false;
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, Changes, HasMore, LastChangeId, OldestAvailableChangeId, LatestAvailableChangeId,
           IsCursorStale, UnreadCount, UnreadRevision)
};

struct ConversationStateChangesRequest {
    static constexpr auto Type = RealtimeMessageType::ConversationStateChangesRequest;
    using Answer = struct ConversationStateChangesResult;

    qint64 AfterStateChangeId = 0;
    int Limit = 100;
    RECORD(AfterStateChangeId, Limit)
};

/// An archived conversation or changed permissions, in the log of the user; changed permissions are also pushed so, and
/// kept so.
struct ConversationStateChangeItem {
    /// 0 in those that the client makes itself.
    qint64 StateChangeId = 0;
    RealtimeMessageType ChangeType{};
    qint64 ConversationId = 0;
    qint64 ArchivedThroughSequence = 0;
    qint64 OccurredAtUnixMs = 0;
    bool CanSend = false;
    bool CanRead = false;
    qint64 PermissionRevision = 0;
    RECORD(StateChangeId, ChangeType, ConversationId, ArchivedThroughSequence, OccurredAtUnixMs, CanSend, CanRead,
           PermissionRevision)
};

struct ConversationStateChangesResult {
    QList<ConversationStateChangeItem> Changes;
    qint64 OldestAvailableStateChangeId = 0;
    qint64 LatestAvailableStateChangeId = 0;
    bool IsCursorStale = false;
    bool HasMore = false;
    RECORD(Changes, OldestAvailableStateChangeId, LatestAvailableStateChangeId, IsCursorStale, HasMore)
};

struct ConversationArchiveRequest {
    static constexpr auto Type = RealtimeMessageType::ConversationArchiveRequest;
    using Answer = struct ConversationArchiveResult;

    qint64 ConversationId = 0;
    RECORD(ConversationId)
};

struct ConversationArchiveResult {
    qint64 ConversationId = 0;
    qint64 ArchivedThroughSequence = 0;
    qint64 ArchivedAtUnixMs = 0;
    bool WasArchived = false;
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, ArchivedThroughSequence, ArchivedAtUnixMs, WasArchived, UnreadCount, UnreadRevision)
};

struct DirectSendRequest {
    static constexpr auto Type = RealtimeMessageType::DirectSendRequest;
    using Answer = struct DirectSendAccepted;

    qint64 ConversationId = 0;
    /// A GUID of the sender. The service accepts each once, however often it comes.
    QString ClientMessageId;
    MessageContentType ContentType{};
    QByteArray Payload;
    RECORD(ConversationId, ClientMessageId, ContentType, Payload)
};

struct DirectSendAccepted {
    qint64 ConversationId = 0;
    qint64 MessageId = 0;
    qint64 ConversationSequence = 0;
    QString ClientMessageId;
    qint64 ServerTimestampUnixMs = 0;
    bool IsDuplicate = false;
    int Version = 0;
    RECORD(ConversationId, MessageId, ConversationSequence, ClientMessageId, ServerTimestampUnixMs, IsDuplicate,
           Version)
};

struct AssetReferencePayload {
    QString AssetId;
    std::optional<QString> PackId;
    quint16 Version = 0;
    RECORD(AssetId, PackId, Version)
};

struct DeliveryAckRequest {
    static constexpr auto Type = RealtimeMessageType::DeliveryAckRequest;
    using Answer = struct DeliveryAckResult;

    qint64 DeliveryId = 0;
    qint64 MessageId = 0;
    RECORD(DeliveryId, MessageId)
};

struct DeliveryAckResult {
    qint64 DeliveryId = 0;
    qint64 MessageId = 0;
    bool WasUpdated = false;
    qint64 DeliveredAtUnixMs = 0;
    RECORD(DeliveryId, MessageId, WasUpdated, DeliveredAtUnixMs)
};

struct ReadUpToRequest {
    static constexpr auto Type = RealtimeMessageType::ReadUpToRequest;
    using Answer = struct ReadUpToResult;

    qint64 ConversationId = 0;
    qint64 UpToSequence = 0;
    RECORD(ConversationId, UpToSequence)
};

struct ReadUpToResult {
    qint64 ConversationId = 0;
    qint64 LastReadSequence = 0;
    bool WasAdvanced = false;
    qint64 ReadAtUnixMs = 0;
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, LastReadSequence, WasAdvanced, ReadAtUnixMs, UnreadCount, UnreadRevision)
};

struct SyncPendingRequest {
    static constexpr auto Type = RealtimeMessageType::SyncPendingRequest;
    using Answer = struct SyncPendingResult;

    int Limit = 100;
    RECORD(Limit)
};

struct SyncPendingResult {
    QList<DirectMessageReceived> Messages;
    bool HasMore = false;
    RECORD(Messages, HasMore)
};

struct MessageEditRequest {
    static constexpr auto Type = RealtimeMessageType::MessageEditRequest;
    using Answer = struct MessageEditResult;

    qint64 ConversationId = 0;
    qint64 MessageId = 0;
    /// What the user saw; the service refuses an older one.
    int ExpectedVersion = 0;
    MessageContentType NewContentType{};
    QByteArray NewPayload;
    RECORD(ConversationId, MessageId, ExpectedVersion, NewContentType, NewPayload)
};

struct MessageEditResult {
    qint64 ConversationId = 0;
    qint64 MessageId = 0;
    int Version = 0;
    qint64 EditedAtUnixMs = 0;
    RECORD(ConversationId, MessageId, Version, EditedAtUnixMs)
};

struct MessageDeleteRequest {
    static constexpr auto Type = RealtimeMessageType::MessageDeleteRequest;
    using Answer = struct MessageDeleteResult;

    qint64 ConversationId = 0;
    qint64 MessageId = 0;
    int ExpectedVersion = 0;
    RECORD(ConversationId, MessageId, ExpectedVersion)
};

struct MessageDeleteResult {
    qint64 ConversationId = 0;
    qint64 MessageId = 0;
    int Version = 0;
    qint64 DeletedAtUnixMs = 0;
    RECORD(ConversationId, MessageId, Version, DeletedAtUnixMs)
};

struct PingMessage {
    static constexpr auto Type = RealtimeMessageType::Ping;
    using Answer = struct PongMessage;

    qint64 ClientTimeUnixMs = 0;
    RECORD(ClientTimeUnixMs)
};

struct PongMessage {
    qint64 ClientTimeUnixMs = 0;
    qint64 ServerTimeUnixMs = 0;
    RECORD(ClientTimeUnixMs, ServerTimeUnixMs)
};

struct DeliveryReceiptReceived {
    qint64 ConversationId = 0;
    qint64 MessageId = 0;
    qint64 RecipientUserId = 0;
    qint64 DeliveredAtUnixMs = 0;
    RECORD(ConversationId, MessageId, RecipientUserId, DeliveredAtUnixMs)
};

struct ConversationArchivedReceived {
    qint64 ConversationId = 0;
    qint64 ArchivedThroughSequence = 0;
    qint64 ArchivedAtUnixMs = 0;
    std::optional<qint64> UnreadCount;
    qint64 UnreadRevision = 0;
    RECORD(ConversationId, ArchivedThroughSequence, ArchivedAtUnixMs, UnreadCount, UnreadRevision)
};

struct ServerNotice {
    QString Code;
    QString Message;
    bool ShouldReconnect = false;
    RECORD(Code, Message, ShouldReconnect)
};

} // namespace Dravelin::Realtime
