#pragma once

#include <QQuickItem>
#include <QTransform>

/// For whoever walks through all that is shown.
namespace Dravelin {

/// The children from back to front. Those with a `z` below zero lie behind the parent itself.
QList<QQuickItem*> paintOrder(const QQuickItem& parent);
/// From the item's space to its parent's.
QTransform transformToParent(const QQuickItem& item);

} // namespace Dravelin
