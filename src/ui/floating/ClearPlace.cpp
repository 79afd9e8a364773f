#include "ui/floating/ClearPlace.h"

#include "engine/scene/PaintOrder.h"
#include "engine/scene/Stage.h"

#include <typeinfo>

namespace Dravelin {

namespace {

/// How much of a control may be hidden where a page leaves no free place. A long row can then still be pressed.
constexpr qreal HiddenShare = 0.2;
constexpr qreal Step = 36;

qreal AreaOf(const QRectF& box) {
    return box.width() * box.height();
}

QRectF BoxAround(QPointF centre, QSizeF size) {
    return {centre - QPointF(size.width(), size.height()) / 2, size};
}

enum class Kind { Other, Text, Field, Picture, MouseArea, Flickable };

/// Asks Qt once for each class, since the names of all its ancestors are compared.
Kind KindOf(const QQuickItem& item) {
    static constexpr std::pair<const char*, Kind> kinds[] = {
        {"QQuickText", Kind::Text},           {"QQuickTextInput", Kind::Field},
        {"QQuickTextEdit", Kind::Field},      {"Dravelin::PictureItem", Kind::Picture},
        {"QQuickMouseArea", Kind::MouseArea}, {"QQuickFlickable", Kind::Flickable}};
    static QHash<const std::type_info*, Kind> known;
    const std::type_info* type = &typeid(item);
    if (const auto found = known.constFind(type); found != known.cend())
        return *found;
    const auto* kind = std::ranges::find_if(kinds, [&](const auto& each) { return item.inherits(each.first); });
    return *known.insert(type, kind == std::end(kinds) ? Kind::Other : kind->second);
}

/// What takes all buttons, and no text, only keeps the pointer from what lies behind it.
bool CanBePressed(const QQuickItem& item, Kind kind) {
    const Qt::MouseButtons buttons = item.acceptedMouseButtons();
    return kind == Kind::Field || (buttons & Qt::LeftButton && buttons != Qt::AllButtons && kind != Kind::Flickable);
}

/// A text, or a picture as small as an avatar. A larger one only loses a corner.
bool IsRead(const QQuickItem& item, Kind kind) {
    constexpr qreal largestSide = 300;
    return kind == Kind::Text || (kind == Kind::Picture && std::max(item.width(), item.height()) <= largestSide);
}

/// Collects the boxes of all that can be pressed or read now.
class Look {
public:
    Look(const QQuickItem* floating, QList<QRectF>& controls, QList<QRectF>& texts)
        : m_floating(floating), m_controls(controls), m_texts(texts) {
        const QQuickItem* scene = Stage::Current().SafeArea();
        const QTransform toPlaces = scene->itemTransform(floating->parentItem(), nullptr);
        Collect(*scene, toPlaces, toPlaces.mapRect(QRectF(QPointF(), scene->size())));
    }

private:
    /// `toPlaces` leads from the item's space to that of the floating element's parent.
    void Collect(const QQuickItem& item, const QTransform& toPlaces, QRectF seen) {
        if (&item == m_floating)
            return;
        const Kind kind = KindOf(item);
        const QRectF own = kind == Kind::Text ? item.boundingRect() : QRectF(QPointF(), item.size());
        const QRectF box = toPlaces.mapRect(own) & seen;
        if (item.clip())
            seen = box;
        if (kind == Kind::MouseArea) {
            for (QList<QRectF>* boxes : {&m_controls, &m_texts})
                boxes->removeIf([&](const QRectF& behind) { return box.contains(behind); });
        }
        if (!box.isEmpty()) {
            if (item.isEnabled() && CanBePressed(item, kind))
                m_controls += box;
            else if (IsRead(item, kind))
                m_texts += box;
        }
        const QList<QQuickItem*> children = paintOrder(item);
        for (const QQuickItem* child : children)
            if (child->isVisible())
                Collect(*child, transformToParent(*child) * toPlaces, seen);
    }

    const QQuickItem* m_floating;
    QList<QRectF>& m_controls;
    QList<QRectF>& m_texts;
};

/// All over the allowed area, the nearest first.
QList<QPointF> PlacesAround(QPointF wanted, const QRectF& allowed, QSizeF size) {
    QList<QPointF> places;
    for (qreal y = allowed.top() + size.height() / 2; y < allowed.bottom(); y += Step)
        for (qreal x = allowed.left() + size.width() / 2; x < allowed.right(); x += Step)
            if (allowed.contains(BoxAround({x, y}, size)))
                places += {x, y};
    std::ranges::sort(places, {}, [&](QPointF centre) { return QLineF(centre, wanted).length(); });
    return places;
}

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
    QList<QPointF> places;

    struct Demand {
        qreal hiddenShare;
        bool sparesTexts;
    };
    for (const auto& [hiddenShare, sparesTexts] :
         {Demand{0, true}, {HiddenShare, true}, {0, false}, {HiddenShare, false}}) {
        const auto isClear = [&](QPointF centre) {
            const QRectF box = BoxAround(centre, size);
            return allowed.contains(box) &&
                   std::ranges::none_of(
                       controls,
                       [&](const QRectF& control) { return AreaOf(control & box) > hiddenShare * AreaOf(control); }) &&
                   !(sparesTexts &&
                     std::ranges::any_of(texts, [&](const QRectF& text) { return text.intersects(box); }));
        };
        // Mostly one of these two is free, and then no others need to be found.
        for (const QPointF centre : {wanted, present})
            if (isClear(centre))
                return centre;
        if (places.isEmpty())
            places = PlacesAround(wanted, allowed, size);
        const auto found = std::ranges::find_if(places, isClear);
        if (found != places.end())
            return *found;
    }
    return wanted;
}

} // namespace Dravelin
