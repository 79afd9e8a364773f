#include "services/lists/PagedList.h"

namespace Dravelin {

static const int registeredPagedList = qmlRegisterUncreatableType<PagedList>(
    DRAVELIN_QML_MODULE, 1, 0, "PagedList", "Each kind of record has a list of its own.");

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
