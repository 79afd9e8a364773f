#pragma once

#include <QQuickItem>

namespace Dravelin {

/// Finds where a floating element is in nobody's way: it hides no control and no text or, on a page full of them, at
/// least leaves every control so free that it can be pressed.
class ClearPlace {
public:
    /// The centre nearest to `wanted`, inside `allowed`, both in the space of the element's parent. As long as it
    /// stands free and `wanted` does not, the element stays.
    QPointF CentreFor(const QQuickItem* floating, QPointF wanted, const QRectF& allowed);

private:
    struct Crowd {
        QPointF wanted;
        QRectF allowed;
        QList<QRectF> controls;
        QList<QRectF> texts;

        bool operator==(const Crowd&) const = default;
    };

    QPointF Search(QPointF present, QSizeF size) const;

    Crowd m_crowd;
    QPointF m_found;
};

} // namespace Dravelin
