#pragma once

#include "account/MemoryOwnershipView.h"

#include <QString>

namespace Dravelin {

enum class AppearanceSelectionState {
    Ready = 0,
    /// The group's items are not completely known.
    Incomplete = 1,
    /// No item of the group is active.
    Missing = 2,
    /// More than one item of the group is active.
    Ambiguous = 3,
};

struct SelfProfileAppearance {
    std::optional<int> AvatarId;
    std::optional<int> FrameId;
    bool AvatarIsManualAssignment = false;
    AppearanceSelectionState AvatarState = AppearanceSelectionState::Incomplete;
    AppearanceSelectionState FrameState = AppearanceSelectionState::Incomplete;

    /// The keys in asset delivery.
    std::optional<QString> AvatarKey() const;
    std::optional<QString> FrameKey() const;
};

/// Works out what the signed-in player wears.
namespace SelfProfileAppearanceResolver {

/// Avatars that the server gives and a player cannot choose.
bool IsManuallyAssignedAvatar(int id);
/// The one active item of the group; `state` tells why when there is none.
std::optional<int> SelectActive(const MemoryOwnershipView& view, int group, AppearanceSelectionState& state);
/// A manually assigned avatar of the profile wins over the worn one. Throws for a view that is not current.
SelfProfileAppearance Resolve(const MemoryOwnershipView& view, std::optional<int> serverProfileAvatar);

} // namespace SelfProfileAppearanceResolver

/// How the player appears at a table.
struct RoomAppearanceSelection {
    SelfProfileAppearance Profile;
    std::optional<int> TombstoneId;
    AppearanceSelectionState TombstoneState = AppearanceSelectionState::Incomplete;

    /// Throws for a view that is not current.
    static RoomAppearanceSelection Resolve(const MemoryOwnershipView& view, std::optional<int> serverProfileAvatar);
    bool IsReady() const { return Profile.AvatarId && Profile.FrameId && TombstoneId; }
};

} // namespace Dravelin
