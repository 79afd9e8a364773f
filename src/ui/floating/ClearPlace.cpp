#include "ui/floating/ClearPlace.h"

#include "engine/scene/PictureItem.h"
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

/// What takes all buttons, and no text, only keeps the pointer from what lies behind it.
bool CanBePressed(const QQuickItem* item) {
    if (item->inherits("QQuickTextInput") || item->inherits("QQuickTextEdit"))
        return true;
    const Qt::MouseButtons buttons = item->acceptedMouseButtons();
    return buttons & Qt::LeftButton && buttons != Qt::AllButtons && !item->inherits("QQuickFlickable");
}

/// A text, or a picture as small as an avatar. A larger one only loses a corner.
bool IsRead(const QQuickItem* item) {
    constexpr qreal largestSide = 300;
    const bool isSmall = std::max(item->width(), item->height()) <= largestSide;
    return item->inherits("QQuickText") || (isSmall && qobject_cast<const PictureItem*>(item));
}

/// Collects the boxes of all that can be pressed or read now.
class Look {
public:
    Look(const QQuickItem* floating, QList<QRectF>& controls, QList<QRectF>& texts)
        : m_floating(floating), m_controls(controls), m_texts(texts) {
        const QQuickItem* scene = Stage::Current().SafeArea();
        Collect(scene, BoxOf(scene));
    }

private:
    QRectF BoxOf(const QQuickItem* item) const {
        const QRectF box = item->inherits("QQuickText") ? item->boundingRect() : QRectF(QPointF(), item->size());
        return item->mapRectToItem(m_floating->parentItem(), box);
    }

    void Collect(const QQuickItem* item, QRectF seen) {
        if (!item->isVisible() || item == m_floating)
            return;
        const QRectF box = BoxOf(item) & seen;
        if (item->clip())
            seen = box;
        if (item->inherits("QQuickMouseArea")) {
            for (QList<QRectF>* boxes : {&m_controls, &m_texts})
                boxes->removeIf([&](const QRectF& behind) { return box.contains(behind); });
        }
        if (!box.isEmpty()) {
            if (item->isEnabled() && CanBePressed(item))
                m_controls += box;
            else if (IsRead(item))
                m_texts += box;
        }

        std::map<qreal, QList<const QQuickItem*>> layers;
        for (const QQuickItem* child : item->childItems())
            layers[child->z()] += child;
        for (const auto& [z, children] : layers)
            for (const QQuickItem* child : children)
                Collect(child, seen);
    }

    const QQuickItem* m_floating;
    QList<QRectF>& m_controls;
    QList<QRectF>& m_texts;
};

} // namespace

QPointF ClearPlace::CentreFor(const QQuickItem* floating, QPointF wanted, const QRectF& allowed) {
    Crowd crowd{.wanted = wanted, .allowed = allowed};
    Look(floating, crowd.controls, crowd.texts);
    if (crowd != m_crowd) {
        m_crowd = std::move(crowd);
        m_found = Search(floating->position() + floating->boundingRect().center(), floating->size());
    }
    return m_found;
}

QPointF ClearPlace::Search(QPointF present, QSizeF size) const {
    const auto& [wanted, allowed, controls, texts] = m_crowd;
    const auto boxAt = [&](QPointF centre) { return QRectF(centre - QPointF(size.width(), size.height()) / 2, size); };
    QList<QPointF> places;
    for (qreal y = allowed.top() + size.height() / 2; y < allowed.bottom(); y += Step)
        for (qreal x = allowed.left() + size.width() / 2; x < allowed.right(); x += Step)
            places += {x, y};
    places.removeIf([&](QPointF centre) { return !allowed.contains(boxAt(centre)); });
    std::ranges::sort(places, {}, [&](QPointF centre) { return QLineF(centre, wanted).length(); });
    places.prepend(present);
    places.prepend(wanted);

    struct Demand {
        qreal hiddenShare;
        bool sparesTexts;
    };
    for (const auto& [hiddenShare, sparesTexts] :
         {Demand{0, true}, {HiddenShare, true}, {0, false}, {HiddenShare, false}}) {
        const auto isClear = [&](QPointF centre) {
            const QRectF box = boxAt(centre);
            return allowed.contains(box) &&
                   std::ranges::none_of(
                       controls,
                       [&](const QRectF& control) { return AreaOf(control & box) > hiddenShare * AreaOf(control); }) &&
                   !(sparesTexts &&
                     std::ranges::any_of(texts, [&](const QRectF& text) { return text.intersects(box); }));
        };
        const auto found = std::ranges::find_if(places, isClear);
        if (found != places.end())
            return *found;
    }
    return wanted;
}

} // namespace Dravelin
