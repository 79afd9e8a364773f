#include "ui/layout/PanelCoseOpenAnimate.h"

namespace Dravelin {

QML_COMPONENT(PanelCoseOpenAnimate)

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

} // namespace Dravelin
