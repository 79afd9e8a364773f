#pragma once

#include <QMap>
#include <QPointer>
#include <QQuickItem>

#include <optional>

namespace Dravelin {

/// Greys out the cards of the role help whose roles the running or the coming game does not have. The help owns it.
class HelpInRoleGame {
public:
    using RoleView = std::pair<int, QQuickItem*>;

    /// Throws for a negative or repeated role id, and then keeps the overlays it had.
    void SetRoleViews(const QList<RoleView>& views);
    void ClearRoleViews() { roleViews.clear(); }
    qsizetype RegisteredRoleCount() const { return roleViews.size(); }

    /// Masks by the room's present state.
    void ApplyMasks(bool lobbyMode);
    /// Without a list, every role looks available.
    void SetMasks(const std::optional<QList<int>>& presentRoleIds);

private:
    QMap<int, QPointer<QQuickItem>> roleViews;
};

} // namespace Dravelin
