#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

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
    void AdjustMessageSize() { layOutNow(element()); }
};

} // namespace Dravelin
