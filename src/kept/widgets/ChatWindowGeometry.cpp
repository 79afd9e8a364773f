#include "kept/widgets/ChatWindowGeometry.h"

#include "engine/scene/Stage.h"

namespace Dravelin {

ChatWindowGeometry ChatWindowGeometry::Fit(const QRectF& safe, qreal lowerEdge, qreal normalScale, bool keyboard) {
    constexpr qreal smallestScale = 0.001;
    constexpr qreal widestShare = 0.88;
    constexpr qreal lowestHeight = 420;
    constexpr qreal margin = 8;

    ChatWindowGeometry fit{safe.center(), Stage::DesignSize};
    fit.Scale = std::max(smallestScale, std::min(normalScale, safe.width() * widestShare / fit.Size.width()));
    if (!keyboard)
        return fit;
    const qreal edge = std::max(safe.top() + 1, std::min(lowerEdge, safe.bottom()));
    const qreal room = std::max(1.0, edge - safe.top() - 2 * margin);
    fit.Scale = std::max(smallestScale, std::min(fit.Scale, room / lowestHeight));
    fit.Size.setHeight(std::min(room / fit.Scale, fit.Size.height()));
    fit.Center.setY(safe.top() + margin + fit.Scale * fit.Size.height() / 2);
    return fit;
}

} // namespace Dravelin
