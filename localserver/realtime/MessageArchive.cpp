#include "localserver/realtime/MessageArchive.h"

#include "core/Time.h"
#include "realtime/client/RealtimeErrors.h"

namespace Dravelin::Local {

using namespace Realtime;

qint64 MessageArchive::Conversation::UnreadOf(const Side& side) const {
    const qint64 from = std::max(side.readThrough, side.archivedThrough);
    return std::count_if(entries.begin() + from, entries.end(), [&](const Entry& entry) {
        return entry.message.RecipientUserId == side.userId && !entry.message.DeletedAtUnixMs;
    });
}

void MessageArchive::Conversation::Log(Change change) {
    change.ChangeId = changes.isEmpty() ? 1 : changes.last().ChangeId + 1;
    change.OccurredAtUnixMs = Time::UtcNow().toMSecsSinceEpoch();
    changes.append(change);
}

MessageArchive::Conversation* MessageArchive::FindBetween(qint64 userId, qint64 peerId) {
    for (Conversation& conversation : conversations) {
        if (conversation.SideOf(userId).userId == userId && conversation.PeerOf(userId).userId == peerId)
            return &conversation;
    }
    return nullptr;
}

MessageArchive::Conversation& MessageArchive::Between(qint64 userId, qint64 peerId) {
    if (Conversation* known = FindBetween(userId, peerId))
        return *known;
    return conversations.emplace_back(
        Conversation{.id = conversations.size() + 1, .sides = {{.userId = userId}, {.userId = peerId}}});
}

MessageArchive::Conversation& MessageArchive::Find(qint64 conversationId, qint64 userId) {
    if (conversationId < 1 || conversationId > conversations.size() ||
        conversations[conversationId - 1].SideOf(userId).userId != userId)
        throw RealtimeProtocolErrorException({.Code = ErrorCodes::ConversationNotFound});
    return conversations[conversationId - 1];
}

MessageArchive::Entry& MessageArchive::FindMessage(qint64 conversationId, qint64 messageId, qint64 userId) {
    for (Entry& entry : Find(conversationId, userId).entries) {
        if (entry.message.MessageId == messageId)
            return entry;
    }
    throw RealtimeProtocolErrorException({.Code = ErrorCodes::MessageNotFound});
}

QList<MessageArchive::Conversation*> MessageArchive::ListOf(qint64 userId) {
    QList<Conversation*> listed;
    for (Conversation& conversation : conversations) {
        const Side& side = conversation.SideOf(userId);
        if (side.userId == userId && conversation.LastSequence() > side.archivedThrough)
            listed.append(&conversation);
    }
    std::ranges::sort(listed, std::greater(), [](const Conversation* conversation) {
        return std::pair(conversation->entries.last().message.ServerTimestampUnixMs, conversation->id);
    });
    return listed;
}

std::pair<MessageArchive::Entry*, bool> MessageArchive::Add(Conversation& conversation, qint64 senderId,
                                                            const DirectSendRequest& request) {
    for (Entry& entry : conversation.entries) {
        if (entry.clientMessageId == request.ClientMessageId && entry.message.SenderUserId == senderId)
            return {&entry, true};
    }
    Entry& entry = conversation.entries.emplace_back();
    entry.clientMessageId = request.ClientMessageId;
    entry.message = {.ConversationId = conversation.id,
                     .MessageId = ++lastMessageId,
                     .DeliveryId = lastMessageId,
                     .ConversationSequence = conversation.LastSequence(),
                     .SenderUserId = senderId,
                     .RecipientUserId = conversation.PeerOf(senderId).userId,
                     .ContentType = request.ContentType,
                     .Payload = request.Payload,
                     .ServerTimestampUnixMs = Time::UtcNow().toMSecsSinceEpoch(),
                     .Version = 1};
    return {&entry, false};
}

QList<MessageArchive::Message> MessageArchive::PendingOf(qint64 userId) {
    QList<Message> pending;
    for (const Conversation& conversation : std::as_const(conversations)) {
        for (const Entry& entry : conversation.entries) {
            if (entry.message.RecipientUserId == userId && !entry.isDelivered)
                pending.append(entry.message);
        }
    }
    std::ranges::sort(pending, {}, &Message::DeliveryId);
    return pending;
}

void MessageArchive::LogState(qint64 userId, ConversationStateChangeItem change) {
    StateChangesOf(userId);
    QList<ConversationStateChangeItem>& changes = std::ranges::find(userLogs, userId, &UserLog::userId)->changes;
    change.StateChangeId = changes.size() + 1;
    changes.append(change);
}

const QList<ConversationStateChangeItem>& MessageArchive::StateChangesOf(qint64 userId) {
    if (const auto log = std::ranges::find(userLogs, userId, &UserLog::userId); log != userLogs.end())
        return log->changes;
    return userLogs.emplace_back(UserLog{.userId = userId}).changes;
}

} // namespace Dravelin::Local
