#include "table/chat/DynamicChatItem.h"

#include "media/appearance/RoomCardAppearance.h"

namespace Dravelin {

QML_COMPONENT(DynamicChatItem)

void DynamicChatItem::SetMessage(int avatar, const QString& senderName, const QString& message, const QString& date) {
    setValue(avatarImage, "key", RoomCardAppearance::Key("avatar/", avatar, true).value_or(QString()));
    setText(senderNameText, senderName);
    setText(messageText, message);
    setText(dateText, date);
    AdjustMessageSize();
}

} // namespace Dravelin
