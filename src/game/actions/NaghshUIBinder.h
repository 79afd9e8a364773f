#pragma once

#include "engine/scene/Component.h"

Q_MOC_INCLUDE("media/roles/SelfRoleReveal.h")

namespace Dravelin {

class SelfRoleReveal;

/// The role reveal at the start of a game: the player picks one of some face-down cards, which flies to the middle and
/// shows the player's role, whichever card it was. Hiding the panel ends a reveal and puts everything back.
class NaghshUIBinder : public Component {
    Q_OBJECT
    /// Each has the flags `picked` and `faceUp`, and a `picture` element.
    ELEMENTS(cards)
    ELEMENT(txtTiem)
    ELEMENT(center)
    REFERENCE(Dravelin::SelfRoleReveal, deliveredRole)
    SETTING_AS(double, animateSpeed, AnimateSpeed, 20)
    SETTING_AS(double, cardScale, Scale, 2)
    SETTING_AS(double, distanceToStop, DistanceToStop, 0.5)
    SETTING_AS(double, secForStartGame, SecForStartGame, 10)
    /// The seconds that the player has for picking.
    SETTING(double, timeRemian, 10)
    SHOWN_VALUE(bool, isSeleted, false)

public:
    /// False when the panel has no view for delivered roles. A card that is open already shows the new role.
    bool BindDeliveredRole(bool modern, int scenario, int role);
    void StartRoleView();
    /// Picks a card; only the first pick of a reveal counts.
    Q_INVOKABLE void GotoCenter(QQuickItem* card);

signals:
    /// The role has been shown for its time.
    void finished();

protected:
    void OnHidden() override { PutBack(); }

private:
    Routine CountDown();
    Routine Reveal();
    void ShowRoleOnOpenCard();
    void PutBack();

    RoutineHandle m_countdown;
    QPointer<QQuickItem> objToAnimate;
    QPointF BasePosition;
};

} // namespace Dravelin
