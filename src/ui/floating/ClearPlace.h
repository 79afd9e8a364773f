#pragma once

#include <QQuickItem>

namespace Dravelin {

/// The centre nearest to `wanted`, inside `allowed`, at which a floating element hides no control that lies behind it;
/// on a page full of controls, one at which each can still be pressed. All in the space of the element's parent.
QPointF NearestClearCentre(const QQuickItem* floating, QPointF wanted, const QRectF& allowed);

} // namespace Dravelin
