#pragma once

#include <QPointer>
#include <QQuickItem>

namespace Dravelin {

/// The scroll views around an element, for asking whether it is scrolled into sight.
class ScrollClips {
public:
    void Collect(QQuickItem* element);
    /// Whether the element overlaps every one of them that is shown. Touching an edge is not enough.
    bool IsInView(const QQuickItem& element) const;

private:
    QList<QPointer<QQuickItem>> m_clips;
};

} // namespace Dravelin
