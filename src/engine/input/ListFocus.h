#pragma once

#include <QQuickItem>

// What an element with the focus needs of the lists around it.

namespace Dravelin {

/// The row of the nearest list that it belongs to; null when it stands in none.
QQuickItem* rowAround(QQuickItem* item);
/// Lists make and reuse their rows in any order, but Tab goes by the order among siblings.
void sortRowsAround(const QQuickItem* item);
/// Brings it into view in all that scrolls around it, if there is one, and if there is room so much above it.
void scrollTo(const QQuickItem* item, qreal above = 0);
/// Leads the player to the field of a form that is wrong: it takes the keys and comes into view.
void leadTo(QQuickItem* field);

} // namespace Dravelin
