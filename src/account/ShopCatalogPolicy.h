#pragma once

#include <QString>

namespace Dravelin {

/// The groups of items. They travel as plain numbers, and a server may know more of them.
namespace CustomizationGroup {
enum : int { Avatar, Frame, Tombstone, Emoji, Hand, Microphone, StickerPack, RoomBackground, Count };
}

/// What the client knows of the shop without asking the backend.
namespace ShopCatalogPolicy {

bool IsSupportedGroup(int group);
/// Several items of the group count at once.
bool IsMultiSelect(int group);
/// Items of the group are owned but never worn.
bool IsOwnershipOnly(int group);
/// Whether the shop sells the item at all.
bool IsPublic(int group, int item);
/// The item's key in asset delivery, such as "avatar/12". Throws for a group that is not supported.
QString Key(int group, int item);

} // namespace ShopCatalogPolicy

} // namespace Dravelin
