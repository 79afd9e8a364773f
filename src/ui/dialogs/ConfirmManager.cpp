#include "ui/dialogs/ConfirmManager.h"

namespace Dravelin {

QML_COMPONENT(ConfirmManager)

void ConfirmManager::Ask(const ConfirmWords& words, Action ok, Action no) {
    Publish(title, words.title);
    Publish(text, words.text);
    Publish(yes, words.yes);
    Publish(iconName, words.iconName);
    Publish(isDangerous, words.isDangerous);
    onOk = std::move(ok);
    onNo = std::move(no);
    show(element());
}

void ConfirmManager::Answer(Action chosen) {
    onOk = onNo = {};
    hide(element());
    if (chosen)
        chosen();
}

} // namespace Dravelin
