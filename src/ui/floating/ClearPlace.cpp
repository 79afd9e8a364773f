#include "ui/floating/ClearPlace.h"

#include "engine/scene/Stage.h"

#include <map>

namespace Dravelin {

namespace {

/// How much of a control may be hidden where a page leaves no free place. A long row can then still be pressed.
constexpr qreal HiddenShare = 0.2;
constexpr qreal Step = 36;

qreal AreaOf(const QRectF& box) {
    return box.width() * box.height();
}

/// What takes all buttons only keeps the pointer from what lies behind it.
bool CanBePressed(const QQuickItem* item) {
    const Qt::MouseButtons buttons = item->acceptedMouseButtons();
    return buttons & Qt::LeftButton && buttons != Qt::AllButtons && !item->inherits("QQuickFlickable");
}

/// The boxes of what can be pressed now.
class Controls {
public:
    explicit Controls(const QQuickItem* floating) : m_floating(floating) {
        const QQuickItem* scene = Stage::Current().SafeArea();
        Collect(scene, BoxOf(scene));
    }

    bool AreFreeOf(const QRectF& box, qreal hiddenShare) const {
        return std::ranges::none_of(
            m_boxes, [&](const QRectF& control) { return AreaOf(control & box) > hiddenShare * AreaOf(control); });
    }

private:
    QRectF BoxOf(const QQuickItem* item) const {
        return item->mapRectToItem(m_floating->parentItem(), item->boundingRect());
    }

    void Collect(const QQuickItem* item, QRectF seen) {
        if (!item->isVisible() || item == m_floating)
            return;
        const QRectF box = BoxOf(item) & seen;
        if (item->clip())
            seen = box;
        if (item->inherits("QQuickMouseArea"))
            m_boxes.removeIf([&](const QRectF& behind) { return box.contains(behind); });
        if (item->isEnabled() && CanBePressed(item) && !box.isEmpty())
            m_boxes += box;

        std::map<qreal, QList<const QQuickItem*>> layers;
        for (const QQuickItem* child : item->childItems())
            layers[child->z()] += child;
        for (const auto& [z, children] : layers)
            for (const QQuickItem* child : children)
                Collect(child, seen);
    }

    const QQuickItem* m_floating;
    QList<QRectF> m_boxes;
};

} // namespace

QPointF NearestClearCentre(const QQuickItem* floating, QPointF wanted, const QRectF& allowed) {
    const Controls controls(floating);
    const QSizeF size = floating->size();
    for (const qreal hiddenShare : {0.0, HiddenShare}) {
        const auto isClear = [&](QPointF centre) {
            const QRectF box(centre - QPointF(size.width(), size.height()) / 2, size);
            return allowed.contains(box) && controls.AreFreeOf(box, hiddenShare);
        };
        if (isClear(wanted))
            return wanted;

        std::optional<QPointF> nearest;
        const auto away = [&](QPointF centre) { return QLineF(centre, wanted).length(); };
        for (qreal y = allowed.top() + size.height() / 2; y < allowed.bottom(); y += Step)
            for (qreal x = allowed.left() + size.width() / 2; x < allowed.right(); x += Step)
                if ((!nearest || away({x, y}) < away(*nearest)) && isClear({x, y}))
                    nearest = QPointF(x, y);
        if (nearest)
            return *nearest;
    }
    return wanted;
}

} // namespace Dravelin
