#pragma once

#include "chat/privatechat/session/ChatSnapshot.h"
#include "engine/scene/Component.h"

namespace Dravelin::PrivateChat {

/// One message in the window: a bubble of text, or an emoji or a sticker.
class ChatMessageRow : public Component {
    Q_OBJECT
    /// The key of the message.
    SHOWN_VALUE(QString, key, {})
    /// Plain text; empty for an emoji or a sticker.
    SHOWN_VALUE(QString, body, {})
    SHOWN_VALUE(bool, outgoing, false)
    SHOWN_VALUE(QString, time, {})
    SHOWN_VALUE(bool, isFailed, false)
    SHOWN_VALUE(bool, isQueued, false)
    SHOWN_VALUE(bool, isEdited, false)
    SHOWN_VALUE(bool, hasTicks, false)
    SHOWN_VALUE(bool, hasArrived, false)
    SHOWN_VALUE(bool, isRead, false)
    /// The emoji that it is; negative for none.
    SHOWN_VALUE(int, emoji, -1)
    /// The sticker's picture.
    SHOWN_VALUE(QString, sticker, {})
    /// Why there is no picture.
    SHOWN_VALUE(QString, mediaStatus, {})
    /// The text goes on.
    SHOWN_VALUE(bool, isCut, false)

public:
    void Bind(const ChatMessageView& message, qint64 userId, bool goesOn = false);
};

} // namespace Dravelin::PrivateChat
