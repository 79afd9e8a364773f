#include "chat/privatechat/window/ChatMessageRow.h"

#include "assets/AssetDeliveryService.h"
#include "chat/privatechat/session/ChatMediaText.h"
#include "media/AssetSource.h"

#include <QDateTime>

namespace Dravelin::PrivateChat {

QML_COMPONENT(ChatMessageRow)

void ChatMessageRow::Bind(const ChatMessageView& message, qint64 userId, bool goesOn) {
    const auto media = message.Deleted ? std::nullopt : ChatMediaText::TryParse(message.Body);
    const bool isOwn = message.Sender == userId;
    const AssetDeliveryService* assets = media ? FindReadyAssets() : nullptr;
    const bool isKnown = assets && assets->Registry()->Contains(media->AssetKey);
    Publish(key, message.Key);
    Publish(body, media ? QString() : message.Body);
    Publish(isCut, goesOn);
    Publish(outgoing, isOwn);
    Publish(time, message.Timestamp > 0 ? QDateTime::fromMSecsSinceEpoch(message.Timestamp).toString("MM/dd  HH:mm")
                                        : QString());
    Publish(isFailed, message.Failed);
    Publish(isQueued, message.Queued);
    Publish(isEdited, message.Edited);
    Publish(hasTicks, isOwn && !message.Queued && !message.Failed);
    Publish(hasArrived, message.Delivered || message.Read);
    Publish(isRead, message.Read);
    Publish(emoji, isKnown && media->IsEmoji ? media->Id : -1);
    Publish(sticker, isKnown && !media->IsEmoji ? media->AssetKey : QString());
    Publish(mediaStatus, media && !isKnown ? "این تصویر در نسخهٔ فعلی موجود نیست." : "");
}

} // namespace Dravelin::PrivateChat
