#include "clans/board/ClanChatDarkMessage.h"

#include "clans/members/MemberTexts.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::Clans {

QML_COMPONENT(ClanChatDarkMessage)

QDate DayOf(const ClanMessage& message) {
    const QDate day = message.MessageDate.toLocalTime().date();
    // The backend's empty time.
    return day.year() > 1 ? day : QDate();
}

void ClanChatDarkMessage::Bind(const ClanMessage& message, int player, bool beginsDay) {
    const bool isClans = message.UserID == SystemUser;
    const bool isOwn = !isClans && message.UserID == player;
    const bool isOthers = !isClans && !isOwn;
    const QDate date = DayOf(message);
    QStringList counts;
    if (message.Likes > 0)
        counts += QString("پسند: %1").arg(message.Likes);
    if (message.Dislikes > 0)
        counts += QString("نپسند: %1").arg(message.Dislikes);

    Publish(id, message.Id);
    Publish(isSystem, isClans);
    Publish(outgoing, isOwn);
    Publish(sender, isOthers ? message.DisplayName : QString());
    Publish(avatar, isOthers ? AvatarKey(message.Avatar) : QString());
    Publish(text, InteractionText::FromRight(message.Message));
    Publish(reactions, counts.join("  •  "));
    Publish(time, date.isValid() ? message.MessageDate.toLocalTime().toString("HH:mm") : QString());
    Publish(day, beginsDay && date.isValid() ? date.toString("yyyy/MM/dd") : QString());
}

} // namespace Dravelin::Clans
