/*
 * Turns the active items of an ownership view into the avatar, frame and tombstone that a player
 * shows. SelectActive serves each of the three and yields an id only together with the state
 * Ready. The room's selection takes the profile's and adds the tombstone. Only the avatar can
 * bypass the view, when the server's profile names a manually assigned one.
 */
#include "account/Appearance.h"

#include "account/ShopCatalogPolicy.h"

namespace Dravelin {

namespace {

std::optional<QString> KeyOf(int group, std::optional<int> item) {
    return item ? std::optional(ShopCatalogPolicy::Key(group, *item)) : std::nullopt;
}

} // namespace

std::optional<QString> SelfProfileAppearance::AvatarKey() const {
    return KeyOf(CustomizationGroup::Avatar, AvatarId);
}

std::optional<QString> SelfProfileAppearance::FrameKey() const {
    return KeyOf(CustomizationGroup::Frame, FrameId);
}

namespace SelfProfileAppearanceResolver {

bool IsManuallyAssignedAvatar(int id) {
    // The second range takes the round hundreds from -200 down to -600: -300 % 100 is 0 and
    // passes, while -250 % 100 is -50 and does not.
    return (id >= 2940 && id <= 2952) || (id <= -200 && id >= -600 && id % 100 == 0);
}

std::optional<int> SelectActive(const MemoryOwnershipView& view, int group, AppearanceSelectionState& state) {
    using enum AppearanceSelectionState;
    const QList<int> active = view.ActiveItems(group);
    // Completeness is tested before the count, because a single active item of a half-known group
    // may turn out to be one of two.
    if (!view.IsActiveComplete(group))
        state = Incomplete;
    else if (active.isEmpty())
        state = Missing;
    else
        state = active.size() == 1 ? Ready : Ambiguous;
    return state == Ready ? std::optional(active.first()) : std::nullopt;
}

SelfProfileAppearance Resolve(const MemoryOwnershipView& view, std::optional<int> serverProfileAvatar) {
    if (!view.IsCurrent())
        throw std::logic_error("The ownership view is no longer current.");
    SelfProfileAppearance appearance;
    appearance.FrameId = SelectActive(view, CustomizationGroup::Frame, appearance.FrameState);
    appearance.AvatarIsManualAssignment = serverProfileAvatar && IsManuallyAssignedAvatar(*serverProfileAvatar);
    if (appearance.AvatarIsManualAssignment) {
        appearance.AvatarId = serverProfileAvatar;
        appearance.AvatarState = AppearanceSelectionState::Ready;
    } else {
        appearance.AvatarId = SelectActive(view, CustomizationGroup::Avatar, appearance.AvatarState);
    }
    return appearance;
}

} // namespace SelfProfileAppearanceResolver

RoomAppearanceSelection RoomAppearanceSelection::Resolve(const MemoryOwnershipView& view,
                                                         std::optional<int> serverProfileAvatar) {
    // The profile is resolved first, so its check for a current view also guards the tombstone
    // below.
    RoomAppearanceSelection selection{SelfProfileAppearanceResolver::Resolve(view, serverProfileAvatar)};
    selection.TombstoneId =
        SelfProfileAppearanceResolver::SelectActive(view, CustomizationGroup::Tombstone, selection.TombstoneState);
    return selection;
}

} // namespace Dravelin
