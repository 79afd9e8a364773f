#include "table/chairs/ChairItem.h"

#include "table/chairs/RoomChairImage.h"
#include "table/layout/DynamicRoomManager.h"

namespace Dravelin {

QML_COMPONENT(ChairItem)

void ChairItem::Bind(int idInRoom, int group) {
    Number = idInRoom + 1;
    GroupArrange = group;
    setText(txtNumber, QString::number(Number));
    if (DynamicRoomManager::instance)
        RoomChairImage::Bind(imgChair, DynamicRoomManager::instance->activeChairID, true);
    ReLight();
    emit published();
}

void ChairItem::ReLight() {
    if (DynamicRoomManager::instance)
        setColour(imgChair, DynamicRoomManager::instance->ChairLight());
}

bool ChairItem::getIsLeftSide() const {
    const auto pattern = DynamicRoomManager::instance ? DynamicRoomManager::instance->getCurentPatern() : std::nullopt;
    if (Number == -1 || !pattern || Number <= pattern->LeftCount)
        return true;
    const int lastAtBottom = pattern->FirstSeatOf(SeatRow::Right);
    if (Number <= lastAtBottom)
        return Number != lastAtBottom;
    const int lastAtRight = pattern->FirstSeatOf(SeatRow::Top);
    return Number > lastAtRight && Number >= lastAtRight + pattern->TopCount;
}

} // namespace Dravelin
