#pragma once

#include <QList>
#include <QString>
#include <QUuid>

#include <optional>

namespace Dravelin::PrivateChat {

struct ChatConversationView {
    qint64 Id = 0;
    qint64 PeerId = 0;
    /// When something happened in it; 0 when that is not known.
    qint64 Activity = 0;
    QString Name;
    bool CanSend = false;
    /// As in all that are listed.
    bool CanRead = false;
    std::optional<qint64> Unread;
};

struct ChatMessageView {
    /// Tells the message from all others, for as long as it is shown.
    QString Key;
    QString Body;
    /// 0 while it waits to be sent.
    qint64 Id = 0;
    /// The id of a message that waits or has failed.
    QUuid ClientMessageId;
    qint64 Sequence = 0;
    qint64 Sender = 0;
    qint64 Timestamp = 0;
    int Version = 0;
    bool Deleted = false;
    bool Edited = false;
    bool Queued = false;
    bool Failed = false;
    bool Delivered = false;
    bool Read = false;
};

/// What the window shows, as it stood after the last change.
struct ChatSnapshot {
    qint64 Revision = 0;
    qint64 UserId = 0;
    /// The open conversation, or 0.
    qint64 SelectedId = 0;
    /// There is a link.
    bool Ready = false;
    bool HasOlder = false;
    /// None while it is not known.
    std::optional<bool> HasUnread;
    /// The most recent first.
    QList<ChatConversationView> Conversations;
    /// The messages of the open conversation, in their order; those that wait come last.
    QList<ChatMessageView> Messages;

    const ChatConversationView* Selected() const {
        const auto found = std::ranges::find(Conversations, SelectedId, &ChatConversationView::Id);
        return found != Conversations.end() ? &*found : nullptr;
    }
};

} // namespace Dravelin::PrivateChat
