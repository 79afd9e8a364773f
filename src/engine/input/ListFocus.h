#pragma once

#include <QQuickItem>

// What Tab needs of the lists around an element that has the focus.

namespace Dravelin {

/// Lists make and reuse their rows in any order, but Tab goes by the order among siblings.
void sortRowsAround(const QQuickItem* item);
/// Brings it into view in all that scrolls around it.
void scrollTo(const QQuickItem* item);

} // namespace Dravelin
