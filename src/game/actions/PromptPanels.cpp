#include "game/actions/PromptPanels.h"

namespace Dravelin {

QML_COMPONENT(PromptPanels)

void PromptPanels::HideAll() {
    panelMessage->ResetTextAndHide();
    const std::initializer_list<Component*> notices{panelSoalEstelam, panelJavabEstelam, reportWindow};
    for (Component* notice : notices)
        hide(notice->element());
    for (TimedPrompt* prompt : componentsInChildren<TimedPrompt>(element()))
        prompt->Close();
}

} // namespace Dravelin
