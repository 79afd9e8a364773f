#include "engine/input/BackHandler.h"

#include "engine/input/ListFocus.h"
#include "engine/scene/Stage.h"

#include <QQuickWindow>

namespace Dravelin {

QML_COMPONENT(BackHandler)

namespace {

QList<BackHandler*> listening;
quint64 shownCount = 0;
/// What Tab has reached last.
QPointer<QQuickItem> reached;

QQuickItem* FrontElement() {
    const BackHandler* front = BackHandler::Front();
    return front ? front->element() : Stage::Current().Window()->contentItem();
}

bool IsBehind(const QQuickItem* item, const QQuickItem* front) {
    return !front->isAncestorOf(item) && !isInFrontOf(item, front);
}

} // namespace

BackHandler* BackHandler::Front() {
    BackHandler* front = nullptr;
    for (BackHandler* handler : std::as_const(listening))
        if (isShown(handler->element()) && (!front || !isInFrontOf(front->element(), handler->element())))
            front = handler;
    return front;
}

quint64 BackHandler::ShownCount() {
    return shownCount;
}

bool BackHandler::Press() {
    BackHandler* front = Front();
    if (front)
        RunGuarded("back", [front] { emit front->back(); });
    return front;
}

bool BackHandler::Reaches(const QQuickItem* item) {
    return isShown(item) && !IsBehind(item, FrontElement());
}

void BackHandler::MoveFocus(bool forward) {
    QQuickItem* front = FrontElement();
    QQuickItem* item = front->window()->activeFocusItem();
    if (!Reaches(item)) {
        // A row that has gone still tells where to go on in its list.
        QQuickItem* row = rowAround(item);
        item = row && Reaches(row->parentItem()) ? row : front;
    }
    sortRowsAround(item);
    for (QSet<QQuickItem*> passed; (item = item->nextItemInFocusChain(forward)) && !passed.contains(item);
         passed += item) {
        if (IsBehind(item, front))
            continue;
        item->forceActiveFocus(forward ? Qt::TabFocusReason : Qt::BacktabFocusReason);
        reached = item;
        return;
    }
}

void BackHandler::OnShown() {
    listening += this;
    ++shownCount;
    m_openedFrom = reached;
}

void BackHandler::OnHidden() {
    listening.removeOne(this);
    if (!isShown(reached))
        reached = m_openedFrom;
    if (Reaches(reached) && !Reaches(reached->window()->activeFocusItem()))
        reached->forceActiveFocus(Qt::TabFocusReason);
}

} // namespace Dravelin
