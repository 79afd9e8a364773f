#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Runs the scroll view it is declared in from top to bottom, over and over; `speed` is passes a second.
class ScrollTillEnd : public Component {
    Q_OBJECT
    SETTING(qreal, speed, 2)

protected:
    void OnShown() override;
    void OnFrame() override;

private:
    void ScrollTo(qreal share);

    qreal m_counter = 0;
};

/// Turns its element by `Speed` degrees a second; a negative speed is clockwise.
class uiRotate : public Component {
    Q_OBJECT
    SETTING_AS(qreal, speed, Speed, -200)

protected:
    void OnFrame() override { element()->setRotation(std::fmod(element()->rotation() - Speed * Time::Delta(), 360)); }
};

/// Puts its element into its default state when the scene starts.
class RebindAnimation : public Component {
    Q_OBJECT

protected:
    void OnStarted() override { element()->setState({}); }
};

/// Steers an element whose states are named by numbers.
class AnimatorAnimationHandler : public Component {
    Q_OBJECT
    ELEMENT(animator)

public:
    Q_INVOKABLE void SetIntegerState(int state) { setValue(animator, "state", QString::number(state)); }
};

/// An element that is always shown, on which others run routines that must outlive their own hiding.
class CorutineHandler : public Component {
    Q_OBJECT
    SCENE_INSTANCE(CorutineHandler, instance)
};

/// Ends an emoji that is packaged with the client, and whose animation calls EmojiFinished.
class EmojiAnimationHandler : public Component {
    Q_OBJECT
    SETTING_AS(bool, closeAfterFinish, CloseAfterFinish, false)
    SETTING_AS(bool, destroyAfterFinish, DestroyAfterFinish, false)

public:
    Q_INVOKABLE void EmojiFinished();
};

} // namespace Dravelin
