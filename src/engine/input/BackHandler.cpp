#include "engine/input/BackHandler.h"

#include <QQuickWindow>

namespace Dravelin {

QML_COMPONENT(BackHandler)

namespace {

QList<BackHandler*> listening;

} // namespace

BackHandler* BackHandler::Front() {
    BackHandler* front = nullptr;
    for (BackHandler* handler : std::as_const(listening))
        if (!front || !isInFrontOf(front->element(), handler->element()))
            front = handler;
    return front;
}

bool BackHandler::Press() {
    BackHandler* front = Front();
    if (front)
        RunGuarded("back", [front] { emit front->back(); });
    return front;
}

bool BackHandler::MoveFocus(bool forward) {
    const BackHandler* front = Front();
    if (!front)
        return false;
    QQuickItem* page = front->element();
    QQuickItem* item = page->window()->activeFocusItem();
    if (!item)
        item = page;
    for (QSet<QQuickItem*> passed; (item = item->nextItemInFocusChain(forward)) && !passed.contains(item);
         passed += item) {
        if (page->isAncestorOf(item) || isInFrontOf(item, page)) {
            item->forceActiveFocus(forward ? Qt::TabFocusReason : Qt::BacktabFocusReason);
            break;
        }
    }
    return true;
}

void BackHandler::OnShown() {
    listening += this;
}

void BackHandler::OnHidden() {
    listening.removeOne(this);
}

} // namespace Dravelin
