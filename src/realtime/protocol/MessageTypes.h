#pragma once

#include <QObject>
#include <QString>

namespace Dravelin::Realtime {
Q_NAMESPACE

/// What an envelope carries. A request of the client is answered by the type after it, or by an `Error`. The others are
/// pushed by the service.
enum class RealtimeMessageType : quint16 {
    AuthRequest = 1,
    AuthResult = 2,
    ConversationEnsureRequest = 10,
    ConversationEnsureResult = 11,
    ConversationHistoryRequest = 12,
    ConversationHistoryResult = 13,
    ConversationListRequest = 14,
    ConversationListResult = 15,
    ConversationChangesRequest = 16,
    ConversationChangesResult = 17,
    ConversationArchiveRequest = 18,
    ConversationArchiveResult = 19,
    DirectSendRequest = 20,
    DirectSendAccepted = 21,
    DirectMessageReceived = 22,
    DeliveryAckRequest = 30,
    DeliveryAckResult = 31,
    DeliveryReceiptReceived = 32,
    ReadUpToRequest = 40,
    ReadUpToResult = 41,
    ReadReceiptReceived = 42,
    SyncPendingRequest = 50,
    SyncPendingResult = 51,
    MessageEditRequest = 60,
    MessageEditResult = 61,
    MessageEditedReceived = 62,
    MessageDeleteRequest = 70,
    MessageDeleteResult = 71,
    MessageDeletedReceived = 72,
    ConversationStateChangesRequest = 80,
    ConversationStateChangesResult = 81,
    ConversationArchivedReceived = 83,
    ConversationPermissionsChangedReceived = 84,
    Ping = 90,
    Pong = 91,
    Error = 100,
    ServerNotice = 101,
};
Q_ENUM_NS(RealtimeMessageType)

/// Its name above, or its number.
QString NameOf(RealtimeMessageType type);

/// How the payload of a message is read.
enum class MessageContentType : quint16 {
    /// UTF-8.
    Text = 1,
    /// An `AssetReferencePayload`, as is a sticker.
    Emoji = 2,
    Sticker = 3,
    Custom = 100,
};

/// The codes of an `ErrorResponse`. They are compared as they stand.
namespace ErrorCodes {
inline const QString AuthRequired = "AUTH_REQUIRED";
inline const QString AuthInvalid = "AUTH_INVALID";
inline const QString AuthServiceUnavailable = "AUTH_SERVICE_UNAVAILABLE";
inline const QString BadRequest = "BAD_REQUEST";
inline const QString UnsupportedVersion = "UNSUPPORTED_VERSION";
inline const QString UnsupportedMessageType = "UNSUPPORTED_MESSAGE_TYPE";
inline const QString PayloadTooLarge = "PAYLOAD_TOO_LARGE";
inline const QString RateLimited = "RATE_LIMITED";
inline const QString ConversationNotFound = "CONVERSATION_NOT_FOUND";
inline const QString ConversationNotAllowed = "CONVERSATION_NOT_ALLOWED";
inline const QString PolicyServiceUnavailable = "POLICY_SERVICE_UNAVAILABLE";
inline const QString MessageNotFound = "MESSAGE_NOT_FOUND";
inline const QString MessageDuplicate = "MESSAGE_DUPLICATE";
inline const QString MessageTooLarge = "MESSAGE_TOO_LARGE";
inline const QString MessageExpired = "MESSAGE_EXPIRED";
inline const QString MessageAlreadyDeleted = "MESSAGE_ALREADY_DELETED";
inline const QString MessageVersionConflict = "MESSAGE_VERSION_CONFLICT";
inline const QString MessageEditNotAllowed = "MESSAGE_EDIT_NOT_ALLOWED";
inline const QString MessageDeleteNotAllowed = "MESSAGE_DELETE_NOT_ALLOWED";
inline const QString ContentTypeNotAllowed = "CONTENT_TYPE_NOT_ALLOWED";
inline const QString DeliveryNotFound = "DELIVERY_NOT_FOUND";
inline const QString DeliveryAlreadyFinalized = "DELIVERY_ALREADY_FINALIZED";
inline const QString ReadSequenceOutOfRange = "READ_SEQUENCE_OUT_OF_RANGE";
inline const QString ServerBusy = "SERVER_BUSY";
inline const QString InternalError = "INTERNAL_ERROR";
} // namespace ErrorCodes

} // namespace Dravelin::Realtime
