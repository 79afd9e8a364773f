#include "table/reactions/ReactionPickerController.h"

#include "account/ShopCatalogPolicy.h"
#include "media/AssetSource.h"
#include "media/appearance/SelfProfileAppearanceContext.h"
#include "media/emoji/DeliveredEmojiView.h"
#include "table/reactions/RoomStickerClient.h"

namespace Dravelin {

QML_COMPONENT(ReactionPickerController)

namespace {

/// None while it is not known what the account owns.
QList<int> OwnedAmong(QList<int> packs) {
    packs.removeIf([owned = GameSelfProfileAppearanceSource().Owned()](int pack) {
        return !owned.Owns(CustomizationGroup::StickerPack, pack);
    });
    return packs;
}

} // namespace

void ReactionPickerController::Refresh() {
    if (!IsActive())
        return;
    SelectPack(EmojiTab);
    Publish(emoji, DeliveredNumbers(DeliveredEmojiView::KeyPrefix));
    // Those that the catalogue has a cover of.
    Publish(packs, DeliveredNumbers("sticker-pack/"));
    Publish(ownedPacks, OwnedAmong(packs));
}

void ReactionPickerController::SelectPack(int pack) {
    Publish(selectedSticker, {});
    Publish(selectedPack, pack);
}

void ReactionPickerController::Choose(const QString& key) {
    RoomStickerClient* client = RoomStickerClient::active;
    if (!client || client->IsSending() || !OwnedAmong(packs).contains(selectedPack))
        return;
    Publish(selectedSticker, key);
    client->Send(element(), selectedPack, key);
}

} // namespace Dravelin
