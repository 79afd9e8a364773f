#include "ui/lists/ScrollTrack.h"

#include "core/Log.h"

#include <QScopedValueRollback>
#include <QtQuick/private/qquickflickable_p_p.h>

namespace Dravelin {

namespace {

QQuickFlickable* View(QQuickItem* element) {
    return static_cast<QQuickFlickable*>(element);
}

} // namespace

ScrollTrack::ScrollTrack(QQuickItem* element, Qt::Orientation axis)
    : m_view(qobject_cast<QQuickFlickable*>(element)), m_vertical(axis == Qt::Vertical) {
    if (m_view)
        View(m_view)->setFlickableDirection(m_vertical ? QQuickFlickable::VerticalFlick
                                                       : QQuickFlickable::HorizontalFlick);
}

QQuickItem* ScrollTrack::Content() const {
    return m_view ? View(m_view)->contentItem() : nullptr;
}

double ScrollTrack::Position() const {
    return m_vertical ? View(m_view)->contentY() : View(m_view)->contentX();
}

bool ScrollTrack::IsPressed() const {
    return m_view && QQuickFlickablePrivate::get(View(m_view))->pressed;
}

void ScrollTrack::SetLength(double length, double growthBefore) {
    m_length = length;
    if (!m_view)
        return;
    // Setting the position would end the player's gesture, so during one the list's beginning moves instead.
    m_origin -= growthBefore;
    if ((IsPressed() || View(m_view)->isMoving()) && m_origin + m_length >= 0)
        Apply();
    else
        Rebase(Offset());
}

void ScrollTrack::JumpTo(double offset) {
    if (!m_view)
        return;
    const QScopedValueRollback adjusting(m_adjusting, true);
    View(m_view)->cancelFlick();
    Rebase(offset);
}

void ScrollTrack::Rebase(double offset) {
    const QScopedValueRollback adjusting(m_adjusting, true);
    m_origin = 0;
    Apply();
    offset = std::clamp(offset, 0.0, MaxOffset());
    m_vertical ? View(m_view)->setContentY(offset) : View(m_view)->setContentX(offset);
}

void ScrollTrack::Apply() {
    const QScopedValueRollback adjusting(m_adjusting, true);
    if (m_vertical) {
        View(m_view)->setTopMargin(-m_origin);
        View(m_view)->setContentHeight(m_origin + m_length);
    } else {
        View(m_view)->setLeftMargin(-m_origin);
        View(m_view)->setContentWidth(m_origin + m_length);
    }
}

void ScrollTrack::OnMoved(QObject* owner, Action moved) {
    if (!m_view)
        return;
    const auto changed = m_vertical ? &QQuickFlickable::contentYChanged : &QQuickFlickable::contentXChanged;
    QObject::connect(View(m_view), changed, owner, [this, moved = std::move(moved)] {
        if (!m_adjusting)
            RunGuarded("scrolling", moved);
    });
}

} // namespace Dravelin
