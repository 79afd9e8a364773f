#include "kept/widgets/Animators.h"

#include <cmath>

namespace Dravelin {

QML_COMPONENT(ScrollTillEnd)
QML_COMPONENT(RebindAnimation)
QML_COMPONENT(AnimatorAnimationHandler)
QML_COMPONENT(CorutineHandler)
QML_COMPONENT(EmojiAnimationHandler)

// The name of a type in a scene begins with a capital.
using UiRotate = uiRotate;
QML_COMPONENT(UiRotate)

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

void EmojiAnimationHandler::EmojiFinished() {
    if (!CloseAfterFinish)
        return;
    if (DestroyAfterFinish)
        destroy(element());
    else
        hide(element());
}

} // namespace Dravelin
