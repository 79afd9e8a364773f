#pragma once

#include "engine/scene/Component.h"
#include "media/pictures/DeliveredSpriteView.h"

namespace Dravelin {

/// One sticker over a player's card. It moves for a few seconds, and then removes its element.
class StickerDisplaySlot : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::DeliveredSpriteView, view)
    /// The picture has come, and its animation runs.
    SHOWN_VALUE(bool, isPlaying, false)

public:
    static constexpr auto Template = "Media/stickers/RoomSticker";

    /// A sticker that cannot be shown is logged, and never seen.
    void Show(int packId, const QString& key) { Forget(ShowAsync(packId, key)); }
    Q_INVOKABLE void Clear() { destroy(element()); }

private:
    Task<> ShowAsync(int packId, QString key);

    LoadScope m_load{this};
};

} // namespace Dravelin
