#pragma once

#include "protocol/interaction/InteractionProjection.h"

#include <QPointer>
#include <QSet>

namespace Dravelin {
class GameItem;
}

namespace Dravelin::NewScenariosClient {

/// Shows the roles that the player may know: the own one beside the clock, and each of the others for a while on its
/// card. What could not be shown is tried again with every state.
class KnownRoles {
public:
    void Apply(const InteractionProjection& projection);
    /// The others' roles vanish, and show again with the next state.
    void Hide();
    void Clear();

private:
    struct Shown {
        int role;
        QPointer<GameItem> card;
        /// The card's `LifetimeVersion` as it showed the role. Once that has grown, the card has forgotten the role.
        qint64 lifetime;
    };

    void HideAllBut(const QMap<int, int>& permitted);
    /// Shows a role on its card: once, unless it is due again.
    void Show(int seat, int role, int scenario);
    void FollowAppointment(const InteractionProjection& projection);
    bool IsDue(int seat, int role, const GameItem& card) const;

    QMap<int, Shown> known;
    bool isOver = false;
    /// In the night in which scenario 8 makes a new boss, the boss sees that role's holder once more. That day, or -1.
    int introShadowDay = -1;
    QSet<int> introShadowShown;
};

} // namespace Dravelin::NewScenariosClient
