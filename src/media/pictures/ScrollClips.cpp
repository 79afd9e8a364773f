#include "media/pictures/ScrollClips.h"

namespace Dravelin {

void ScrollClips::Collect(QQuickItem* element) {
    m_clips.clear();
    for (; element; element = element->parentItem())
        if (element->inherits("QQuickFlickable"))
            m_clips.append(element);
}

bool ScrollClips::IsInView(const QQuickItem& element) const {
    return std::ranges::all_of(m_clips, [&](const QPointer<QQuickItem>& clip) {
        if (!clip || !clip->isVisible())
            return true;
        const QRectF box = element.mapRectToItem(clip, element.boundingRect());
        return box.right() > 0 && box.left() < clip->width() && box.bottom() > 0 && box.top() < clip->height();
    });
}

} // namespace Dravelin
