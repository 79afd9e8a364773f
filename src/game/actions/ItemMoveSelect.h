#pragma once

#include "engine/scene/Component.h"
#include "protocol/messages/MessageType.h"

#include <optional>

namespace Dravelin {

class GameItem;
struct Ability;

/// Shows and hides the hate and support buttons of all cards on the board.
namespace ActionMultipleEffect {
void SendBroadcastHate();
void SendBroadcastSupport();
void SendBroadcastOffMultiple();
} // namespace ActionMultipleEffect

/// An ability's token, owned by a tray of the board. Its element keeps a place in the tray, while the player drags
/// its `piece` onto a card. Places are those of the design area.
class ItemMoveSelect : public Component {
    Q_OBJECT
    ELEMENT(piece)
    SETTING(double, speed, 50)
    SETTING_AS(double, scaleValue, ScaleValue, 1.2)
    SETTING(double, doubleClickTime, 0.2)
    /// The pointer holds the token.
    SHOWN_VALUE(bool, canMove, false)
    /// It lies on a card that has accepted it.
    SHOWN_VALUE(bool, placed, false)

public:
    enum class ActionMultipleEffectType { Hate, Support };

    void Bind(const Ability& ability);
    /// Unique among all tokens of this run; the board keys the confirm list by it.
    int ObjectID() const { return m_objectId; }

    Q_INVOKABLE void PointerDown(QPointF place);
    Q_INVOKABLE void PointerMoved(QPointF place) { m_pointer = place; }
    Q_INVOKABLE void PointerUp(QPointF place);
    /// Takes back its waiting action, and glides home.
    Q_INVOKABLE void Withdraw();

    /// Lets go of the token, so that code can put it somewhere.
    void MoveStartFromGameItem();
    void RayCast() { RayCastFromGameItem(m_pointer); }
    /// Drops the token on the card at that place.
    void RayCastFromGameItem(QPointF place);
    /// Empty for a token without an ability.
    QString CreateMessage(const GameItem& target) const;

    MessageGameType ActionType = MessageGameType::Unknown;
    /// Only the card of a player who asked for a challenge accepts it.
    bool checkTag = false;
    bool RealTimeAffect = false;
    bool RealTimeAffectReusable = true;
    bool isMultipleEffect = false;
    ActionMultipleEffectType typeActionMultipleEffect = ActionMultipleEffectType::Hate;
    bool backToInitPosition = false;

protected:
    void OnShown() override { m_duringDelete = false; }
    void OnLateFrame() override;
    void OnHidden() override { Retire(); }
    void OnDestroyed() override { Retire(); }

private:
    /// A tap tells how the token is used. A double tap on one with a multiple effect shows the buttons on the cards.
    void Clicked();
    bool Accepts(const GameItem& card) const;
    bool IsWithinLimits() const;
    void ReleaseCard();
    void Retire();
    void Approach(QPointF place, double factor);

    static inline int s_lastObjectId = 0;
    const int m_objectId = ++s_lastObjectId;
    QPointer<QQuickItem> m_card;
    QPointF m_pointer;
    std::optional<double> m_lastClickTime;
    bool m_duringDelete = false;
};

} // namespace Dravelin
