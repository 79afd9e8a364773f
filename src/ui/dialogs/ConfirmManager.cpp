#include "ui/dialogs/ConfirmManager.h"

namespace Dravelin {

QML_COMPONENT(ConfirmManager)

void ConfirmManager::ShowConfirm(Action ok, Action no) {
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
