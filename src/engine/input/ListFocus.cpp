#include "engine/input/ListFocus.h"

#include "engine/scene/Elements.h"

namespace Dravelin {

namespace {

void scrollAlong(QQuickItem* view, const QByteArray& axis, const QByteArray& length, qreal begin, qreal end) {
    const auto number = [view](const QByteArray& property) { return valueOf(view, property).toReal(); };
    const qreal way = std::min(begin, std::max(0.0, end - number(length.toLower())));
    const qreal first = number("origin" + axis);
    const qreal last = first + number("content" + length) - number(length.toLower());
    setValue(view, "content" + axis, std::max(first, std::min(last, number("content" + axis) + way)));
}

/// What should be in view of it and around it.
QRectF PartToSee(const QQuickItem* item, const QQuickItem* view) {
    const QRectF whole(QPointF(), item->size());
    if (!item->flags().testFlag(QQuickItem::ItemAcceptsInputMethod)) {
        // A list makes only those of its rows that are seen, and Tab could not go on to the others.
        const QPointF neighbour = whole.center() - whole.topLeft();
        return whole.adjusted(-neighbour.x(), -neighbour.y(), neighbour.x(), neighbour.y());
    }
    return whole.height() <= view->height() ? whole : item->inputMethodQuery(Qt::ImCursorRectangle).toRectF();
}

} // namespace

QQuickItem* rowAround(QQuickItem* item) {
    for (; item && item->parentItem(); item = item->parentItem()) {
        const QQuickItem* view = item->parentItem()->parentItem();
        if (view && view->inherits("QQuickItemView"))
            return item;
    }
    return nullptr;
}

void sortRowsAround(const QQuickItem* item) {
    for (QQuickItem* view = item->parentItem(); view; view = view->parentItem()) {
        if (!view->inherits("QQuickItemView"))
            continue;
        QList<QQuickItem*> rows = valueOf(view, "contentItem").value<QQuickItem*>()->childItems();
        // Cells of one row begin at the right. A row that has gone comes before the one that took its place.
        std::ranges::sort(rows, {},
                          [](const QQuickItem* row) { return std::tuple(row->y(), -row->x(), row->isVisible()); });
        for (qsizetype i = 1; i < rows.size(); ++i)
            rows[i]->stackAfter(rows[i - 1]);
    }
}

void scrollTo(const QQuickItem* item, qreal above) {
    for (QQuickItem* view = item ? item->parentItem() : nullptr; view; view = view->parentItem()) {
        if (!view->inherits("QQuickFlickable"))
            continue;
        const QRectF place = view->mapRectFromItem(item, PartToSee(item, view));
        scrollAlong(view, "X", "Width", place.left(), place.right());
        const qreal room = std::max(0.0, view->height() - place.height());
        scrollAlong(view, "Y", "Height", place.top() - std::min(above, room), place.bottom());
    }
}

void leadTo(QQuickItem* field) {
    if (!isShown(field))
        return;
    field->forceActiveFocus();
    // It may have had the keys already, and been scrolled away. Its caption stands above it.
    scrollTo(field, field->height() / 2);
}

} // namespace Dravelin
