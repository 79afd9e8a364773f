#include "ui/dialogs/PopupWindow.h"

#include <QQuickWindow>

namespace Dravelin {

QML_COMPONENT(PopupWindow)

void PopupWindow::OnShown() {
    QQuickItem* window = element();
    const QQuickItem* focused = window->window()->activeFocusItem();
    if (!window->isAncestorOf(focused) && !isInFrontOf(focused, window))
        window->forceActiveFocus();
}

} // namespace Dravelin
