#include "ui/lists/ChatVirtualList.h"

namespace Dravelin {

QML_COMPONENT(ChatVirtualList)

namespace {

/// The list stands at its end also when it is scrolled up by less.
constexpr double NearEnd = 45;

} // namespace

void ChatVirtualList::SetRows(QStringList next, const QList<float>& heights, Binder binder, bool reset,
                              bool followBottom) {
    FollowBottom();
    m_followsBottom |= followBottom;
    const bool toEnd = reset || (followBottom && AtBottom());
    const int anchor = FirstVisible();
    const double anchorStart = StartOf(anchor);
    const int movedAnchor = toEnd || keys.isEmpty() ? -1 : int(next.indexOf(keys[anchor]));

    m_rows.Follow([&](int row) { return int(next.indexOf(keys.value(row))); });
    keys = std::move(next);
    bind = std::move(binder);
    std::vector<double> sizes(keys.size());
    for (qsizetype i = 0; i < keys.size(); ++i)
        sizes[i] = std::max(1.f, heights.value(i));
    offsets.Assign(std::move(sizes));

    m_head = head;
    m_track.SetLength(m_head + offsets.Total(), movedAnchor < 0 ? 0 : StartOf(movedAnchor) - anchorStart);
    if (toEnd)
        Bottom();
    dirty = true;
    Refresh();
}

void ChatVirtualList::Clear() {
    m_rows.RecycleAll();
    keys.clear();
    offsets.Assign({});
    bind = {};
    m_track.SetLength(0);
    m_track.JumpTo(0);
}

void ChatVirtualList::JumpTo(double offset) {
    m_track.JumpTo(offset);
    dirty = true;
}

bool ChatVirtualList::AtBottom() const {
    return m_track.MaxOffset() <= 2 || m_track.Offset() >= m_track.MaxOffset() - NearEnd;
}

void ChatVirtualList::FollowBottom() {
    const double gained = m_track.Viewport() - m_viewport;
    m_viewport += gained;
    if (m_followsBottom && gained != 0 && m_track.Offset() >= m_track.MaxOffset() + gained - NearEnd)
        Bottom();
}

void ChatVirtualList::Refresh() {
    if (!IsActive() || !m_track || !Template)
        return;
    if (const double growth = head - m_head; growth != 0) {
        m_head = head;
        m_track.SetLength(m_head + offsets.Total(), growth);
        dirty = true;
    }
    FollowBottom();
    const RowWindow window = offsets.Window(FirstVisible() - 1, LastVisible() + 1);
    m_rows.RecycleOutside(window);

    const bool bindAll = std::exchange(dirty, false);
    // A binder may replace or clear the rows.
    const Binder binder = bind;
    for (int i = window.first; i < window.end && i < offsets.Count(); ++i) {
        const bool entering = !m_rows.Shown().contains(i);
        QQuickItem* row = entering ? m_rows.Take(i, [&] { return instantiate(Template, m_track.Content()); })
                                   : m_rows.Shown().at(i).get();
        if (!row)
            return;
        row->setPosition({0, m_track.Place(StartOf(i))});
        row->setSize({Width(), offsets.Size(i)});
        if ((entering || bindAll) && binder)
            binder(row, i);
    }
    // Tab goes from row to row in the order in which they are stacked.
    const QQuickItem* above = nullptr;
    for (const auto& [index, row] : m_rows.Shown()) {
        if (above && row)
            row->stackAfter(above);
        above = row;
    }
}

} // namespace Dravelin
