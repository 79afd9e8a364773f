#include "table/chat/DynamicChatItem.h"

#include "media/appearance/RoomCardAppearance.h"
#include "protocol/records/Clan.h"
#include "settings/AccountMark.h"
#include "ui/text/InteractionText.h"
#include "ui/text/WholeNumber.h"

namespace Dravelin {

QML_COMPONENT(DynamicChatItem)

void DynamicChatItem::SetMessage(int avatar, const QString& senderName, const QString& message, const QString& date) {
    show(senderNameText);
    setPictureKey(avatarImage, RoomCardAppearance::Key("avatar/", avatar, true).value_or(QString()));
    setText(senderNameText, senderName);
    setText(messageText, InteractionText::FromRight(message));
    setText(dateText, date);
    AdjustMessageSize();
}

void DynamicChatItem::Bind(const ClanMessage& data) {
    SetMine(data.UserID == CachedAccount().ID);
    SetMessage(WholeNumber(data.Avatar).value_or(-1), data.DisplayName, data.Message,
               data.MessageDate.toLocalTime().toString("yyyy/MM/dd HH:mm"));
    hide(senderNameText);
}

qreal DynamicChatItem::BindAndSize(const ClanMessage& data) {
    Bind(data);
    return element()->height();
}

} // namespace Dravelin
