#pragma once

#include "core/MainThread.h"

#include <QPointer>
#include <QQuickItem>

namespace Dravelin {

/// One axis of a Flickable as a list sees it: an offset from the list's beginning, whatever was put in or taken out
/// before the view. Without a view it answers zeros and does nothing.
class ScrollTrack {
public:
    ScrollTrack() = default;
    /// `element` counts only if it is a Flickable.
    explicit ScrollTrack(QQuickItem* element, Qt::Orientation axis = Qt::Vertical);

    explicit operator bool() const { return !m_view.isNull(); }
    /// The parent of the rows.
    QQuickItem* Content() const;
    double Viewport() const { return !m_view ? 0 : m_vertical ? m_view->height() : m_view->width(); }
    double Offset() const { return m_view ? Position() - m_origin : 0; }
    double MaxOffset() const { return std::max(m_length - Viewport(), 0.0); }
    /// The coordinate in Content() of a distance from the list's beginning.
    double Place(double distance) const { return m_origin + distance; }
    bool IsPressed() const;

    /// Gives the list a new length, `growthBefore` of the change lying before the view. What is shown keeps its place
    /// on the screen, and a drag or flick goes on undisturbed.
    void SetLength(double length, double growthBefore = 0);
    /// Ends any motion and goes to the nearest possible offset.
    void JumpTo(double offset);
    /// Calls `moved` when the view scrolls, except by this track's own doing. `owner` must hold this track.
    void OnMoved(QObject* owner, Action moved);

private:
    double Position() const;
    void Apply();
    void Rebase(double offset);

    QPointer<QQuickItem> m_view;
    bool m_vertical = true;
    bool m_adjusting = false;
    double m_origin = 0;
    double m_length = 0;
};

} // namespace Dravelin
