#include "game/board/TableSight.h"

#include "engine/input/BackHandler.h"
#include "shell/UIManager.h"
#include "shell/pages/Page.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(TableSight)

void TableSight::SetPanel(QQuickItem* panel, bool isOpen, bool asks) {
    m_panels.removeIf([=](const QQuickItem* other) { return !other || other == panel; });
    if (isOpen)
        m_panels += panel;
    Publish(hasPanel, !m_panels.isEmpty());
    if (isOpen && asks)
        Call();
    else if (isOpen)
        Uncover();
}

void TableSight::Uncover() {
    if (IsCovered()) {
        Publish(isGuarded, true);
        m_guard.Start(0.5, [this] { Publish(isGuarded, false); });
    }
    emit needed();
}

void TableSight::Call() {
    Uncover();
    Page::Tell(Page::TableCall);
    m_notice.Stop();
    m_notice = StartRoutine(NoticeCall());
}

Routine TableSight::NoticeCall() {
    // The dialogs of the pages that have closed go with the next frame.
    co_await NextFrame();
    if (IsCovered())
        Toast::Show("بازی منتظر شماست!");
}

bool TableSight::IsCovered() const {
    const QQuickItem* front = BackHandler::Front() ? BackHandler::Front()->element() : nullptr;
    if (!isInFrontOf(front, tray))
        return false;
    // A window of the table itself may lie over its middle, unlike a chat. A small menu covers neither place.
    const QRectF bounds = boundsOf(front);
    return bounds.contains(centreOf(tray)) ||
           (bounds.contains(centreOf(spot)) && !UIManager::instance->panelGame->isAncestorOf(front));
}

} // namespace Dravelin
