#pragma once

#include "engine/scene/Component.h"

#include <limits>

namespace Dravelin {

/// The swipe pad of a room page. A stroke from its centre makes one of four reactions: emoji to the left, a challenge
/// request (in the lobby a raised hand) to the right, like upwards and dislike downwards. Its template draws the
/// direction markers and the line from the values published here.
class GamePlaySwipeManager : public Component {
    Q_OBJECT
    ELEMENT(center)
    ELEMENT(btnLike)
    ELEMENT(btnDislike)
    SHOWN_VALUE(double, minSwipLength, 170)
    Q_PROPERTY(double maxSwipLength MEMBER MaxSwipLength NOTIFY published)
    SETTING_AS(double, delaySwipUPDOWN, DelaySwipUPDOWN, 2.5)
    /// A finger is down.
    SHOWN_VALUE(bool, drawLine, false)
    /// From the centre to the finger.
    SHOWN_VALUE(QPointF, stroke, {})
    /// What a release at this point would be.
    Q_PROPERTY(Direction candidate READ Candidate NOTIFY published)
    Q_PROPERTY(bool isPointerEnable MEMBER IsPointerEnable NOTIFY published)
    Q_PROPERTY(bool enableSwipeRight MEMBER EnableSwipeRight NOTIFY published)

public:
    enum Direction { Nowhere, Leftwards, Rightwards, Upwards, Downwards };
    Q_ENUM(Direction)

    static constexpr double LockSeconds = 3;

    double MaxSwipLength = 400;
    bool IsPointerEnable = true;
    bool EnableSwipeLeft = true;
    bool EnableSwipeRight = true;

    /// Places are those of the pad's element.
    Q_INVOKABLE void PointerDown(QPointF place);
    Q_INVOKABLE void PointerMoved(QPointF place);
    Q_INVOKABLE void PointerUp(QPointF place);
    Q_INVOKABLE void PointerUpWithoutDetecct() { Publish(drawLine, false); }

    /// A newer game does not always take requests for a challenge.
    void AllowSwipeRight(bool isAllowed) { Publish(EnableSwipeRight, isAllowed); }
    void SwipLeft();
    void SwipRight();
    Q_INVOKABLE void SwipUp() { Judge(true); }
    Q_INVOKABLE void SwipDown() { Judge(false); }

protected:
    void OnShown() override;
    void OnHidden() override { PointerUpWithoutDetecct(); }

private:
    Direction Candidate() const;
    void Judge(bool likes);
    void DisableFor3Secound();

    /// When the last like or dislike was made, or the emoji panel opened.
    double lastTime = -std::numeric_limits<double>::infinity();
    /// No routine: the lock must end also while the pad is hidden.
    Timer m_unlock;
};

} // namespace Dravelin
