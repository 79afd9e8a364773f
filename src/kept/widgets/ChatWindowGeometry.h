#pragma once

#include <QRectF>

namespace Dravelin {

/// Place, size and scale of a chat's window that is as large as the page.
struct ChatWindowGeometry {
    QPointF Center;
    /// Before it is scaled.
    QSizeF Size;
    qreal Scale = 1;

    /// Fits the window into the safe area. Of that, a keyboard leaves what is above `lowerEdge`.
    static ChatWindowGeometry Fit(const QRectF& safe, qreal lowerEdge, qreal normalScale, bool keyboard);
};

} // namespace Dravelin
