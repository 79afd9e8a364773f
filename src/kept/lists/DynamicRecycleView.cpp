#include "kept/lists/DynamicRecycleView.h"

namespace Dravelin {

void DynamicRecycleView::Initialize() {
    if (std::exchange(isInitialized, true))
        return;
    m_track = ScrollTrack(scrollRect);
    m_track.OnMoved(this, [this] { OnScrollChanged(); });
    if (scrollRect) {
        connect(scrollRect, &QQuickItem::widthChanged, this, &DynamicRecycleView::PlaceRows);
        connect(scrollRect, &QQuickItem::heightChanged, this, &DynamicRecycleView::PlaceRows);
    }

    QQuickItem* sample = m_rows.Take(0, [this] { return MakeRow(); });
    layOutNow(sample);
    m_estimate = std::max(sample ? sample->height() : fixedItemHeight, 1.0);
    m_rows.RecycleAll();
    if (useFixedHeight)
        fixedItemHeight = m_estimate;
    itemHeights.Assign({}, itemSpacing);
}

QQuickItem* DynamicRecycleView::MakeRow() {
    QQuickItem* row = instantiate(itemTemplate, m_track.Content());
    if (row)
        row->setWidth(scrollRect->width());
    if (auto* item = componentOf<RecycleItem>(row))
        item->InitReferences();
    return row;
}

void DynamicRecycleView::RowsReplaced(int count) {
    Initialize();
    itemHeights.Assign(std::vector<double>(count, m_estimate), itemSpacing);
    lastDataCount = count;
    m_rows.RecycleAll();
    UpdateContentHeight();
    ShowEnd(isReverseOrder);
}

void DynamicRecycleView::PageAppended(int count) {
    Initialize();
    for (int i = 0; i < count; ++i)
        itemHeights.Append(m_estimate);
    lastDataCount = itemHeights.Count();
    UpdateContentHeight();
    UpdateVisibleItems(true);
}

void DynamicRecycleView::RowAppended() {
    Initialize();
    const bool follow = isReverseOrder && IsNear(m_track.MaxOffset());
    itemHeights.Append(m_estimate);
    UpdateContentHeight();
    follow ? ShowEnd(true) : UpdateVisibleItems(true);
}

void DynamicRecycleView::RowPrepended() {
    Initialize();
    itemHeights.Prepend(m_estimate);
    m_rows.RecycleAll();
    UpdateContentHeight();
    ShowEnd(false);
}

void DynamicRecycleView::ShowEnd(bool bottom) {
    m_track.JumpTo(bottom ? m_track.MaxOffset() : 0);
    UpdateVisibleItems(true);
}

/// Within a hundredth of the scroll range.
bool DynamicRecycleView::IsNear(double offset) const {
    return std::abs(std::clamp(m_track.Offset(), 0.0, m_track.MaxOffset()) - offset) <= 0.01 * m_track.MaxOffset();
}

void DynamicRecycleView::OnScrollChanged() {
    if (IsNear(isReverseOrder ? 0 : m_track.MaxOffset()) && itemHeights.Count() == lastDataCount && onScrollToEnd)
        onScrollToEnd();
    UpdateVisibleItems(false);
}

void DynamicRecycleView::UpdateVisibleItems(bool forceUpdate) {
    if (!IsActive() || !m_track || (!forceUpdate && itemHeights.Find(m_track.Offset()) == topIndex))
        return;
    // Measuring can bring other rows into the window; a row that was measured changes nothing the next time.
    while (FillWindow()) {
    }
    PlaceRows();
}

/// Binds the rows that enter the window, and tells whether one of them turned out higher or lower than thought.
bool DynamicRecycleView::FillWindow() {
    topIndex = itemHeights.Find(m_track.Offset());
    const RowWindow window =
        itemHeights.Window(topIndex - bufferItemCount, topIndex + bufferItemCount + visibleItemCount - 1);
    m_rows.RecycleOutside(window);

    const bool atNewest = isReverseOrder && m_track.Offset() >= m_track.MaxOffset() - 0.5;
    double growthAbove = 0;
    bool resized = false;
    for (int i = window.first; i < window.end; ++i) {
        QQuickItem* row = m_rows.Shown().contains(i) ? nullptr : m_rows.Take(i, [this] { return MakeRow(); });
        if (!row)
            continue;
        row->setWidth(scrollRect->width());
        const double height = BindRow(row, i, !useFixedHeight);
        if (useFixedHeight || height == itemHeights.Size(i))
            continue;
        if (i < topIndex || atNewest)
            growthAbove += height - itemHeights.Size(i);
        itemHeights.Resize(i, height);
        resized = true;
    }
    if (resized)
        UpdateContentHeight(growthAbove);
    return resized;
}

void DynamicRecycleView::PlaceRows() {
    const double lead = isReverseOrder ? std::max(m_track.Viewport() - itemHeights.Total(), 0.0) : 0;
    for (const auto& [index, row] : m_rows.Shown()) {
        if (!row)
            continue;
        row->setWidth(scrollRect->width());
        row->setPosition({0, m_track.Place(lead + itemHeights.Start(index))});
    }
}

} // namespace Dravelin
