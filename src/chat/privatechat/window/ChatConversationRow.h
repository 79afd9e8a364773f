#pragma once

#include "chat/privatechat/session/ChatSnapshot.h"
#include "engine/scene/Component.h"

namespace Dravelin::PrivateChat {

/// One conversation in the window's list.
class ChatConversationRow : public Component {
    Q_OBJECT
    SHOWN_VALUE(QString, conversation, {})
    SHOWN_VALUE(qint64, peer, 0)
    /// Passes the sanitiser where it is shown.
    SHOWN_VALUE(QString, name, {})
    SHOWN_VALUE(QString, initial, {})
    SHOWN_VALUE(QString, detail, {})
    SHOWN_VALUE(QString, time, {})
    SHOWN_VALUE(bool, isUnread, false)
    SHOWN_VALUE(bool, isSelected, false)

public:
    void Bind(const ChatConversationView& item, qint64 selected);

    /// The name's first letter or digit.
    static QString Letter(const QString& name);
};

} // namespace Dravelin::PrivateChat
