#pragma once

#include "kept/lists/RecycleItemGeneric.h"
#include "protocol/records/Clan.h"
#include "ui/lists/RowPool.h"
#include "ui/lists/ScrollTrack.h"

namespace Dravelin {

/// A vertical list whose rows may differ in height and are measured when they first come near the view. This half
/// knows rows only by their index; DynamicRecycleViewOptimizedGeneric adds the records.
class DynamicRecycleView : public Component {
    Q_OBJECT
    ELEMENT(scrollRect)
    TEMPLATE(itemTemplate)
    SETTING(int, visibleItemCount, 10)
    SETTING(int, bufferItemCount, 2)
    SETTING(bool, useFixedHeight, true)
    /// Gives way to the template's own height.
    SETTING(qreal, fixedItemHeight, 100)
    SETTING(qreal, itemSpacing, 0)
    /// Chat order: the list hangs from its bottom, and its far end is the top.
    SETTING(bool, isReverseOrder, false)

public:
    /// Called on every scroll at the far end, unless single records were added since the last load.
    Action onScrollToEnd;

    void UpdateVisibleItems(bool forceUpdate);
    double GetCumulativeHeight(int index) const { return GetCumulativeHeightWithSpacing(index) - index * itemSpacing; }
    double GetCumulativeHeightWithSpacing(int index) const { return itemHeights.Start(index); }
    const RowPool& Rows() const { return m_rows; }

protected:
    /// Shows a record in a row, and gives the row's height if `measure` is set.
    virtual qreal BindRow(QQuickItem* row, int index, bool measure) = 0;

    void RowsReplaced(int count);
    void PageAppended(int count);
    void RowAppended();
    void RowPrepended();

    void OnShown() override { UpdateVisibleItems(true); }
    void OnHidden() override { m_rows.RecycleAll(); }

private:
    void Initialize();
    QQuickItem* MakeRow();
    void UpdateContentHeight(double growthAbove = 0) { m_track.SetLength(itemHeights.Total(), growthAbove); }
    void OnScrollChanged();
    bool IsNear(double offset) const;
    bool FillWindow();
    void PlaceRows();
    void ShowEnd(bool bottom);

    RowExtents itemHeights;
    bool isInitialized = false;
    int topIndex = -1;
    int lastDataCount = 0;
    qreal m_estimate = 0;
    ScrollTrack m_track;
    RowPool m_rows;
};

/// A list of records of type T, shown by rows that carry a RecycleItemGeneric<T>.
template <class T>
class DynamicRecycleViewOptimizedGeneric : public DynamicRecycleView {
public:
    void LoadData(QList<T> records) {
        allData = std::move(records);
        RowsReplaced(int(allData.size()));
    }
    void LoadMoreData(const QList<T>& page) {
        allData += page;
        PageAppended(int(page.size()));
    }
    void AddMoreData(T record) {
        allData.append(std::move(record));
        RowAppended();
    }
    void AddMoreDataToTop(T record) {
        allData.prepend(std::move(record));
        RowPrepended();
    }

private:
    qreal BindRow(QQuickItem* row, int index, bool measure) final {
        auto* item = dynamic_cast<RecycleItemGeneric<T>*>(componentOf<RecycleItem>(row));
        if (item && measure)
            return item->BindAndSize(allData.at(index));
        if (item)
            item->Bind(allData.at(index));
        return row->height();
    }

    QList<T> allData;
};

using ClanMemberRecycleView = DynamicRecycleViewOptimizedGeneric<tblClansMembers>;
using ClanMessageRecyclerView = DynamicRecycleViewOptimizedGeneric<ClanMessage>;

} // namespace Dravelin
