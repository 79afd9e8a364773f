#include "services/lists/PagedList.h"

namespace Dravelin {

void PagedList::OnCreated() {
    Listview()->DrawRow = [this](QQuickItem* row, int index) { DrawRow(row, index); };
    if (paging) {
        paging->Threshold = HeightDeltaToRefresh;
        paging->CanRequest = [this] { return CanLoadMore(); };
        paging->Request = [this] { LoadMoreAchivement(); };
    }
}

void PagedList::LoadMoreAchivement() {
    if (CanLoadMore())
        LoadNextPage();
}

} // namespace Dravelin
