#pragma once

#include "services/lists/RemotePage.h"
#include "ui/lists/RecordRows.h"
#include "ui/lists/ScrollEndPaging.h"

namespace Dravelin {

/// A list of one user's records, read by the older calls (`MorvaneService`), that asks for more when the player pulls
/// past its end. Hiding it empties it. The newer services' lists have a `PagedLoad` instead.
class PagedList : public RemotePage {
    Q_OBJECT
    Q_PROPERTY(Dravelin::VirtualRows* listview READ Listview CONSTANT)
    REFERENCE(Dravelin::ScrollEndPaging, paging)
    SETTING_AS(qreal, heightDeltaToRefresh, HeightDeltaToRefresh, 100)

public:
    virtual VirtualRows* Listview() = 0;
    bool HasMore() const { return hasMore; }
    /// Asks for the next page, unless there is none or one is on its way.
    void LoadMoreAchivement();

protected:
    virtual void LoadNextPage() = 0;
    virtual void DrawRow(QQuickItem* row, int index) = 0;

    void OnCreated() override;

    bool hasMore = false;
    /// Whose records these are.
    int target = 0;

private:
    bool CanLoadMore() const { return !loading && hasMore && IsReadCurrent(CurrentRead()); }
};

/// The records of a paged list, each `Key` once.
template <class Record, int Record::* Key>
class PagedRecords : public PagedList {
public:
    VirtualRows* Listview() override { return &m_rows; }
    const QList<Record>& Data() const { return m_rows.Records(); }

    /// Empties the list for that user's records, and gives the number of the new read.
    qint64 BeginRead(int userId) {
        target = userId;
        hasMore = false;
        m_rows.Set({});
        return NextRead();
    }

    /// Replaces the row of the same key; a newly received record without one goes to the top.
    void RefreshListView(const Record& value, bool isNewRecived) {
        if (isNewRecived || m_rows.IndexOf(value.*Key) >= 0)
            m_rows.Put(value);
    }

protected:
    /// Appends the records that are not shown yet, and says whether there were any.
    bool loadNextPaging(const QList<Record>& values) { return m_rows.Append(values); }

    RecordRows<Record, Key>& Rows() { return m_rows; }

    /// What the next page starts after; -1, the newest, while the list is empty.
    int LastKey() const { return Data().isEmpty() ? -1 : Data().last().*Key; }

    void OnHidden() override { BeginRead(0); }

private:
    RecordRows<Record, Key> m_rows;
};

} // namespace Dravelin
