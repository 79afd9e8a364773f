#include "ui/layout/Animators.h"

#include <cmath>

namespace Dravelin {

QML_COMPONENT(PanelCoseOpenAnimate)
QML_COMPONENT(ScrollTillEnd)
QML_COMPONENT(RebindAnimation)
QML_COMPONENT(AnimatorAnimationHandler)
QML_COMPONENT(CorutineHandler)

// The name of a type in a scene begins with a capital.
using UiRotate = uiRotate;
QML_COMPONENT(UiRotate)

void PanelCoseOpenAnimate::OnStarted() {
    cg = element();
    isOpen = isShownItself(element());
}

void PanelCoseOpenAnimate::InitElement() {
    show(element());
    hide(element());
}

void PanelCoseOpenAnimate::OpenClose() {
    show(element());
    if (!cg) {
        OnStarted();
        if (cg->opacity() == 1)
            cg->setOpacity(0);
    }
    StopAllRoutines();
    StartRoutine(cg->opacity() < 0.1 ? FadeIn() : FadeOut());
}

Routine PanelCoseOpenAnimate::FadeIn() {
    while (cg->opacity() < 0.99) {
        co_await EndOfFrame();
        cg->setOpacity(cg->opacity() + speed * Time::Delta());
    }
}

Routine PanelCoseOpenAnimate::FadeOut() {
    while (cg->opacity() > 0.02) {
        co_await EndOfFrame();
        cg->setOpacity(cg->opacity() - speed * Time::Delta());
    }
    hide(element());
}

void ScrollTillEnd::OnShown() {
    m_counter = 0;
    ScrollTo(1);
}

void ScrollTillEnd::OnFrame() {
    m_counter += speed * Time::Delta();
    if (m_counter > 1)
        m_counter = 0;
    ScrollTo(m_counter);
}

void ScrollTillEnd::ScrollTo(qreal share) {
    const qreal range = std::max(valueOf(element(), "contentHeight").toReal() - element()->height(), 0.0);
    setValue(element(), "contentY", share * range);
}

void uiRotate::OnFrame() {
    element()->setRotation(std::fmod(element()->rotation() - Speed * Time::Delta(), 360));
}

} // namespace Dravelin
