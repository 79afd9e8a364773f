#include "engine/input/ListFocus.h"

#include "engine/scene/Elements.h"

namespace Dravelin {

namespace {

/// Scrolls on until what reaches from `begin` to `end` is in view, with a part of its neighbours: a list makes only
/// those of its rows that are seen, and Tab could not go on to the others.
void scrollAlong(QQuickItem* view, const QByteArray& axis, const QByteArray& length, qreal begin, qreal end) {
    const auto number = [view](const QByteArray& property) { return valueOf(view, property).toReal(); };
    const qreal part = (end - begin) / 2;
    const qreal way = std::min(begin - part, std::max(0.0, end + part - number(length.toLower())));
    const qreal first = number("origin" + axis);
    const qreal last = first + number("content" + length) - number(length.toLower());
    setValue(view, "content" + axis, std::max(first, std::min(last, number("content" + axis) + way)));
}

} // namespace

void sortRowsAround(const QQuickItem* item) {
    for (QQuickItem* view = item->parentItem(); view; view = view->parentItem()) {
        if (!view->inherits("QQuickItemView"))
            continue;
        QList<QQuickItem*> rows = valueOf(view, "contentItem").value<QQuickItem*>()->childItems();
        // Cells of one row begin at the right.
        std::ranges::sort(rows, {}, [](const QQuickItem* row) { return std::pair(row->y(), -row->x()); });
        for (qsizetype i = 1; i < rows.size(); ++i)
            rows[i]->stackAfter(rows[i - 1]);
    }
}

void scrollTo(const QQuickItem* item) {
    for (QQuickItem* view = item->parentItem(); view; view = view->parentItem()) {
        if (!view->inherits("QQuickFlickable"))
            continue;
        const QRectF place = view->mapRectFromItem(item, item->boundingRect());
        scrollAlong(view, "X", "Width", place.left(), place.right());
        scrollAlong(view, "Y", "Height", place.top(), place.bottom());
    }
}

} // namespace Dravelin
