#pragma once

#include "media/roles/RoleAssignment.h"

#include <optional>

class QQuickItem;

/// Shows the player's own role, on any image that carries a SelfRoleImageView.
namespace Dravelin::SelfRoleUi {

/// In the player's language; a newer scenario's role is called what the server calls it.
std::optional<QString> TryName(bool modern, int scenario, int role);
/// None unless this is the player's role in the running scenario. It holds until anything about the room changes.
std::optional<RoleAssignment> TryPrepare(bool modern, int scenario, int role);

bool Handles(const QQuickItem* image);
bool NeedsAssignment(const QQuickItem* image);
/// Whether the role is now shown. The name goes to the view's own title.
bool Apply(QQuickItem* image, bool modern, int scenario, int role);
/// Applies the role if the image is one of ours, and tells whether it is.
bool TryHandle(QQuickItem* image, bool modern, int scenario, int role);

/// Clears the views of the own role, except those of the reveal screen.
void ClearHud();
/// Hides every secret role on screen: the player's own, and those on the cards.
void ClearAll();

} // namespace Dravelin::SelfRoleUi
