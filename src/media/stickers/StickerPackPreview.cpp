/*
 * Publishes the sticker keys of a pack, or an empty list when the component is inactive, assets
 * are not ready, the number is negative or the catalogue lookup fails.
 */
#include "media/stickers/StickerPackPreview.h"

#include "assets/AssetDeliveryService.h"
#include "media/AssetSource.h"

namespace Dravelin {

QML_COMPONENT(StickerPackPreview)

void StickerPackPreview::Bind(int packId) {
    // Kept even when nothing can be looked up now, because OnShown binds the same number again.
    m_pack = packId;
    QStringList members;
    const AssetDeliveryService* assets = FindReadyAssets();
    if (IsActive() && assets && packId >= 0) {
        try {
            members = assets->Registry()->GetStickerPackMembers(packId);
        } catch (const AssetDeliveryException& error) {
            Log::Warning("StickerPack", QString("Preview unavailable: %1").arg(error.what()));
        }
    }
    Publish(stickers, members);
}

} // namespace Dravelin
