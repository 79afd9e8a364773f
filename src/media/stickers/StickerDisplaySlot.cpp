/*
 * Checks that a sticker belongs to its pack, loads it into the view and publishes whether it is
 * playing; without ready assets the slot stays as it is.
 */
#include "media/stickers/StickerDisplaySlot.h"

#include "media/AssetSource.h"

namespace Dravelin {

QML_COMPONENT(StickerDisplaySlot)

Task<> StickerDisplaySlot::ShowAsync(int packId, QString key) {
    AssetDeliveryService* assets = FindReadyAssets();
    if (!assets)
        co_return;
    if (!assets->Registry()->GetStickerPackMembers(packId).contains(key))
        throw std::invalid_argument("The sticker must be a member of the specified pack.");
    const Scope load = m_load.Begin({});
    co_await load(view->BindAsync(assets, key, load.Token()));
    Publish(isPlaying, view->IsLoaded());
}

} // namespace Dravelin
