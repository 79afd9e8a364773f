#include "account/ShopCatalogPolicy.h"

#include "account/Appearance.h"

namespace Dravelin::ShopCatalogPolicy {

using namespace CustomizationGroup;

bool IsSupportedGroup(int group) {
    return group >= 0 && group < Count;
}

bool IsMultiSelect(int group) {
    return group == Emoji || IsOwnershipOnly(group);
}

bool IsOwnershipOnly(int group) {
    return group == StickerPack || group == RoomBackground;
}

bool IsPublic(int group, int item) {
    if (!IsSupportedGroup(group) || item < 0)
        return false;
    switch (group) {
    case Avatar: return !SelfProfileAppearanceResolver::IsManuallyAssignedAvatar(item);
    case Frame: return item < 186 || item > 193;
    case RoomBackground: return item % 4 == 3 && item <= 47;
    default: return true;
    }
}

QString Key(int group, int item) {
    static constexpr std::array<const char*, Count> Prefixes{"avatar/", "frame/", "tombstone/",    "emoji-preview/",
                                                             "hand/",   "mic/",   "sticker-pack/", "room-background/"};
    if (!IsSupportedGroup(group))
        throw std::out_of_range("Unsupported shop group.");
    return Prefixes[group] + QString::number(item);
}

} // namespace Dravelin::ShopCatalogPolicy
