#include "chat/privatechat/window/ChatPickerCatalog.h"

#include "media/AssetSource.h"

namespace Dravelin::PrivateChat {

QML_COMPONENT(ChatPickerCatalog)

void ChatPickerCatalog::OnShown() {
    Publish(emoji, DeliveredNumbers("emoji-preview/"));
    Publish(packs, DeliveredNumbers("sticker-pack/"));
}

} // namespace Dravelin::PrivateChat
