#pragma once

#include "engine/scene/Component.h"
#include "ui/lists/RowPool.h"
#include "ui/lists/ScrollTrack.h"

namespace Dravelin {

/// A long list of rows whose heights are known, of which only those in view exist. Rows are told apart by their keys,
/// so that replacing the list never moves what is being read.
class ChatVirtualList : public Component {
    Q_OBJECT
    ELEMENT_AS(scroll, Scroll)
    TEMPLATE_AS(rowTemplate, Template)
    /// Room above the first row, for what the page shows there.
    SETTING(qreal, head, 0)

public:
    using Binder = std::function<void(QQuickItem* row, int index)>;

    /// `reset` goes to the end; `followBottom` stays at the end if the list stood there, also when the view's height
    /// changes later.
    void SetRows(QStringList next, const QList<float>& heights, Binder binder, bool reset, bool followBottom);
    void Clear();
    Q_INVOKABLE void Top() { JumpTo(0); }
    Q_INVOKABLE void Bottom() { JumpTo(m_track.MaxOffset()); }

    bool AtBottom() const;
    qreal Width() const { return Scroll ? Scroll->width() : 0; }
    int LiveCount() const { return int(m_rows.Shown().size()); }
    int FirstVisible() const { return offsets.Find(m_track.Offset() - m_head); }
    int LastVisible() const { return offsets.Find(std::max(m_track.Offset(), 0.0) + m_track.Viewport() - 1 - m_head); }

protected:
    void OnCreated() override { m_track = ScrollTrack(Scroll); }
    void OnLateFrame() override { Refresh(); }
    void OnHidden() override { Clear(); }

private:
    double StartOf(int row) const { return m_head + offsets.Start(row); }
    void JumpTo(double offset);
    /// Keeps a list that stood at its end there, once the view's height has changed, as by something that opens below
    /// it.
    void FollowBottom();
    void Refresh();

    QStringList keys;
    RowExtents offsets;
    Binder bind;
    bool dirty = false;
    /// The `head` with which the rows were laid out.
    double m_head = 0;
    double m_viewport = 0;
    bool m_followsBottom = false;
    ScrollTrack m_track;
    RowPool m_rows;
};

} // namespace Dravelin
