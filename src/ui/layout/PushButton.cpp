#include "ui/layout/PushButton.h"

namespace Dravelin {

QML_COMPONENT(PushButton)

void PushButton::OnStarted() {
    removeHandlers(element());
    Pushed = false;
    onClick(element(), this, [this] {
        Pushed = !Pushed;
        if (element()->isEnabled())
            emit microphoneToggled();
    });
}

} // namespace Dravelin
