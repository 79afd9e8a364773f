#pragma once

#include "services/lists/RemotePage.h"
#include "ui/lists/ScrollEndPaging.h"
#include "ui/lists/VirtualRows.h"

#include <QSet>

namespace Dravelin {

/// A list of one user's records that asks for more when the player pulls past its end. Hiding it empties it.
class PagedList : public RemotePage {
    Q_OBJECT
    REFERENCE_AS(Dravelin::VirtualRows, listview, Listview)
    REFERENCE(Dravelin::ScrollEndPaging, paging)
    SETTING_AS(qreal, heightDeltaToRefresh, HeightDeltaToRefresh, 100)

public:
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
    const QList<Record>& Data() const { return m_records; }

    /// Empties the list for that user's records, and gives the number of the new read.
    qint64 BeginRead(int userId) {
        target = userId;
        hasMore = false;
        m_records.clear();
        if (Listview)
            Listview->Reset(0);
        return NextRead();
    }

    /// Replaces the row of the same key; a newly received record without one goes to the top.
    void RefreshListView(const Record& value, bool isNewRecived) {
        if (const auto row = std::ranges::find(m_records, value.*Key, Key); row != m_records.end())
            *row = value;
        else if (isNewRecived)
            m_records.prepend(value);
        if (Listview) {
            Listview->GrowTo(int(m_records.size()));
            Listview->RefreshShown();
        }
    }

protected:
    /// Appends the records that are not shown yet, and says whether there were any.
    bool loadNextPaging(const QList<Record>& values) {
        QSet<int> shown;
        for (const Record& record : std::as_const(m_records))
            shown.insert(record.*Key);
        const qsizetype before = m_records.size();
        for (const Record& record : values) {
            if (!shown.contains(record.*Key)) {
                shown.insert(record.*Key);
                m_records.append(record);
            }
        }
        if (Listview)
            Listview->GrowTo(int(m_records.size()));
        return m_records.size() > before;
    }

    /// What the next page starts after; -1, the newest, while the list is empty.
    int LastKey() const { return m_records.isEmpty() ? -1 : m_records.last().*Key; }

    void OnHidden() override { BeginRead(0); }

private:
    QList<Record> m_records;
};

} // namespace Dravelin
