#include "ui/lists/PagedLoad.h"

#include <QtQml>

namespace Dravelin {

static const int registeredPagedLoad =
    qmlRegisterUncreatableType<PagedLoad>(DRAVELIN_QML_MODULE, 1, 0, "PagedLoad", "The controller of a list makes it.");

void PagedLoad::LoadMore() {
    if (CanLoadMore())
        Forget(m_load(Next));
}

void PagedLoad::Retry() {
    if (!m_isLoading)
        Forget(m_load(m_missing));
}

PagedLoad::Running PagedLoad::BeginLoad(Part part, CancellationToken ended) {
    const Scope scope = m_scope.Begin(std::move(ended));
    m_missing = part;
    Set(true, m_hasMore, {}, false);
    return Running(scope, [this] { Set(false, m_hasMore, m_status, m_canRetry); });
}

void PagedLoad::End() {
    m_scope.End();
    Set(false, m_hasMore, m_status, m_canRetry);
}

void PagedLoad::SetMore(bool hasMore) {
    m_missing = First;
    Set(m_isLoading, hasMore, m_status, m_canRetry);
}

void PagedLoad::Set(bool isLoading, bool hasMore, const QString& status, bool canRetry) {
    const bool isSame =
        std::tie(m_isLoading, m_hasMore, m_status, m_canRetry) == std::tie(isLoading, hasMore, status, canRetry);
    m_isLoading = isLoading;
    m_hasMore = hasMore;
    m_status = status;
    m_canRetry = canRetry;
    if (!isSame)
        emit changed();
}

} // namespace Dravelin
