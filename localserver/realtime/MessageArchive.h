#pragma once

#include "realtime/protocol/Contracts.h"
#include "realtime/protocol/MessagePack.h"

namespace Dravelin::Local {

/// What the messaging service knows of all conversations, and what each user may see of it.
class MessageArchive {
public:
    using Message = Realtime::DirectMessageReceived;
    using Change = Realtime::ConversationChangeItem;

    struct Entry {
        /// With the delivery to its recipient.
        Message message;
        QString clientMessageId;
        bool isDelivered = false;
        RECORD(message, clientMessageId, isDelivered)
    };
    /// One of the two users of a conversation.
    struct Side {
        qint64 userId = 0;
        qint64 readThrough = 0;
        qint64 archivedThrough = 0;
        qint64 unreadRevision = 1;
        qint64 permissionRevision = 1;
        RECORD(userId, readThrough, archivedThrough, unreadRevision, permissionRevision)
    };
    struct Conversation {
        qint64 id = 0;
        QList<Side> sides;
        /// The sequence of each is its place, counted from 1.
        QList<Entry> entries;
        QList<Change> changes;

        Side& SideOf(qint64 userId) { return sides[sides[0].userId == userId ? 0 : 1]; }
        Side& PeerOf(qint64 userId) { return sides[sides[0].userId == userId ? 1 : 0]; }
        qint64 LastSequence() const { return entries.size(); }
        qint64 UnreadOf(const Side& side) const;
        /// Puts it into the log, and gives it its id.
        void Log(Change change);
        RECORD(id, sides, entries, changes)
    };

    Conversation* FindBetween(qint64 userId, qint64 peerId);
    /// Made when it is not there.
    Conversation& Between(qint64 userId, qint64 peerId);
    /// Throws the service's refusal when the user is not in it.
    Conversation& Find(qint64 conversationId, qint64 userId);
    Entry& FindMessage(qint64 conversationId, qint64 messageId, qint64 userId);
    /// The most recent first, without those that are archived.
    QList<Conversation*> ListOf(qint64 userId);
    /// Accepts the message, or tells the first acceptance of that id.
    std::pair<Entry*, bool> Add(Conversation& conversation, qint64 senderId,
                                const Realtime::DirectSendRequest& request);
    /// What the user has not acknowledged, by rising delivery.
    QList<Message> PendingOf(qint64 userId);
    /// Into the user's own log of changes.
    void LogState(qint64 userId, Realtime::ConversationStateChangeItem change);
    const QList<Realtime::ConversationStateChangeItem>& StateChangesOf(qint64 userId);

    struct UserLog {
        qint64 userId = 0;
        QList<Realtime::ConversationStateChangeItem> changes;
        RECORD(userId, changes)
    };
    QList<Conversation> conversations;
    QList<UserLog> userLogs;
    qint64 lastMessageId = 0;
    RECORD(conversations, userLogs, lastMessageId)
};

} // namespace Dravelin::Local
