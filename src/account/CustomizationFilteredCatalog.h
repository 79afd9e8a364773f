#pragma once

#include "account/CustomizationItemsTransport.h"
#include "account/CustomizationSession.h"
#include "account/ShopCatalog.h"

#include <QObject>

#include <deque>

namespace Dravelin {

/// Reads the shop's pages and sets, and keeps the last ones for as long as it is asked with the same session. Owned by
/// whoever shows the shop; tasks that outlive it end as cancelled. Main thread only.
class CustomizationFilteredCatalog : public QObject {
public:
    /// Gives the asset key of a legacy source index, and may throw for an unknown one.
    using SourceResolver = std::function<QString(int)>;

    CustomizationFilteredCatalog(std::shared_ptr<ICustomizationItemsTransport> transport,
                                 SourceResolver resolveLegacySource);

    /// Pages count from 1.
    Task<ApiResult<FilteredShopPage>> GetAsync(SessionPtr session, ShopCatalogQuery query, int page,
                                               CancellationToken token = {});
    Task<ApiResult<QList<ShopSet>>> GetSetsAsync(SessionPtr session, CancellationToken token = {});
    /// The number of the last page that has rows; at least 1.
    Task<ApiResult<int>> FindLastPageAsync(SessionPtr session, ShopCatalogQuery query, CancellationToken token = {});

private:
    /// Makes `session` the one whose reads are kept, or tells why nothing may be read.
    std::optional<ApiError> Admit(const SessionPtr& session, const CancellationToken& token);
    /// A success means that the catalogue still exists and still serves `session`.
    template <class Reader, class T = std::invoke_result_t<Reader, const QString&>>
    Task<ApiResult<T>> FetchAsync(SessionPtr session, QString path, CancellationToken token, Reader read);

    const std::shared_ptr<ICustomizationItemsTransport> m_transport;
    const SourceResolver m_resolveLegacySource;
    SessionPtr m_session;
    /// By path, oldest first.
    std::deque<std::pair<QString, FilteredShopPage>> m_pages;
    std::optional<QList<ShopSet>> m_sets;
};

} // namespace Dravelin
