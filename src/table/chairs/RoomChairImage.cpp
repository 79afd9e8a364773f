#include "table/chairs/RoomChairImage.h"

#include "table/chairs/RoomChairCatalog.h"
#include "table/layout/DynamicRoomManager.h"

namespace Dravelin {

void RoomChairImage::Bind(QQuickItem* target, int id, bool followRoom) {
    if (auto* image = ensureComponent<RoomChairImage>(target)) {
        image->follow = followRoom;
        image->Set(id);
    }
}

void RoomChairImage::Set(int id) {
    if (std::exchange(identity, id) != id)
        setPictureKey(element(), Key());
}

QString RoomChairImage::Key() const {
    if (!RoomChairCatalog::Known(identity, RoomChairCatalog::LegacyCount))
        return {};
    return "room-chair/" + QString::number(identity);
}

void RoomChairImage::OnLateFrame() {
    if (follow && DynamicRoomManager::instance)
        Set(DynamicRoomManager::instance->activeChairID);
}

} // namespace Dravelin
