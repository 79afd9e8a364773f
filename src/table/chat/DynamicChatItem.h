#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

struct ClanMessage;

/// One row of a chat: the sender's avatar and name, the message and its time. Its template sizes it to the text.
class DynamicChatItem : public Component {
    Q_OBJECT
    /// A DeliveredPicture.
    ELEMENT(avatarImage)
    ELEMENT(senderNameText)
    ELEMENT(messageText)
    ELEMENT(dateText)
    ELEMENT(imgBG)
    SETTING(QColor, colorMe, {})
    SETTING_AS(QColor, colorOther, ColorOther, {})

public:
    void SetMine(bool isMine) { setColour(imgBG, isMine ? colorMe : ColorOther); }
    /// A sender without an avatar, such as a viewer, has -1.
    void SetMessage(int avatar, const QString& senderName, const QString& message, const QString& date);
    /// Shows a message of a clan's board, without its sender's name.
    void Bind(const ClanMessage& data);
    /// Gives the height that the row then has.
    qreal BindAndSize(const ClanMessage& data);
    void AdjustMessageSize() { layOutNow(element()); }
};

} // namespace Dravelin
