#pragma once

#include "realtime/protocol/Contracts.h"
#include "realtime/store/Database.h"
#include "realtime/store/LocalPendingOutgoingMessage.h"

/// What several operations of the store do to a conversation's row and its messages, inside their transaction.
namespace Dravelin::Realtime::StoreRows {

inline constexpr const char* StateChangeCursorKey = "LastAppliedConversationStateChangeId";
inline constexpr const char* OwnerKey = "OwnerUserId";

qint64 UnixMs();

qint64 GetMetadata(Database& database, const char* key);
void SetMetadata(Database& database, const char* key, qint64 value);

/// With `isUnreadOnly` a new row stays out of the list until there is more than an unread count.
void EnsureConversation(Database& database, qint64 conversationId, bool isUnreadOnly = false);
void PromoteUnreadPlaceholder(Database& database, qint64 conversationId);
void SaveUnread(Database& database, qint64 conversationId, std::optional<qint64> count, qint64 revision);
void SaveDisplayName(Database& database, qint64 conversationId, const std::optional<QString>& name, qint64 revision);
/// False for an older permission.
bool SavePermissions(Database& database, const ConversationStateChangeItem& change);
ConversationStateChangeItem LoadPermissions(Database& database, qint64 conversationId);
/// Whether the conversation is hidden now.
bool Archive(Database& database, qint64 conversationId, qint64 throughSequence, qint64 atUnixMs);

void SaveMessages(Database& database, const QList<DirectMessageReceived>& messages);
std::optional<int> MessageVersion(Database& database, qint64 messageId);
void DeletePurgedMessages(Database& database, qint64 conversationId, qint64 throughSequence);

/// What a damaged file still tells of the messages that wait. Nothing when it cannot tell that they are the user's.
QList<LocalPendingOutgoingMessage> RescueOutgoing(Database& damaged, qint64 userId);
/// Puts those messages into the outbox, as they are, that it does not have yet.
void SaveOutgoing(Database& database, const QList<LocalPendingOutgoingMessage>& messages);

} // namespace Dravelin::Realtime::StoreRows
