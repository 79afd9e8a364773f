#include "account/CustomizationFilteredCatalog.h"

#include "account/ShopCatalogPolicy.h"

namespace Dravelin {

namespace {

constexpr size_t KeptPages = 8;
constexpr int SetsPageSize = 96;

struct CatalogRow {
    int price = -1;
    int Category = -1;
    int source = -1;
    bool isActive = false;
    std::optional<int> idItem;
    RECORD(price, Category, source, isActive, idItem)
};

ApiError CatalogCancelled() {
    return {ApiErrorKind::Cancelled, "Catalog cancelled."};
}

ApiError PagingLimit() {
    return {ApiErrorKind::LimitExceeded, "Catalog paging limit reached."};
}

ApiError InvalidData() {
    return {ApiErrorKind::Parse, "Invalid catalog data."};
}

} // namespace

CustomizationFilteredCatalog::CustomizationFilteredCatalog(std::shared_ptr<ICustomizationItemsTransport> transport,
                                                           SourceResolver resolveLegacySource)
    : m_transport(std::move(transport)), m_resolveLegacySource(std::move(resolveLegacySource)) {
    if (!m_transport || !m_resolveLegacySource)
        throw std::invalid_argument(m_transport ? "resolveLegacySource" : "transport");
}

Task<ApiResult<FilteredShopPage>> CustomizationFilteredCatalog::GetAsync(SessionPtr session, ShopCatalogQuery query,
                                                                         int page, CancellationToken token) {
    if (const std::optional<ApiError> refusal = Admit(session, token))
        co_return *refusal;
    if (page < 1 || page > ShopCatalogQuery::MaxPage)
        co_return ApiError(ApiErrorKind::InvalidRequest, "Invalid catalog query.");
    const QString path = query.PagePath(page);
    for (const auto& [keptPath, keptPage] : m_pages) {
        if (keptPath == path)
            co_return ApiResult<FilteredShopPage>::Ok(keptPage);
    }

    const ApiResult<QString> answer = co_await FetchAsync(session, path, token);
    if (answer.IsFailure())
        co_return answer.Error();
    const ApiResult<FilteredShopPage> result = ReadPage(answer, query.Category());
    if (result.IsSuccess())
        m_pages.emplace_back(path, result.Value());
    if (m_pages.size() > KeptPages)
        m_pages.pop_front();
    co_return result;
}

Task<ApiResult<QList<ShopSet>>> CustomizationFilteredCatalog::GetSetsAsync(SessionPtr session,
                                                                           CancellationToken token) {
    if (const std::optional<ApiError> refusal = Admit(session, token))
        co_return *refusal;
    QList<ShopSet> sets;
    QSet<int> ids;
    for (int page = 1; !m_sets; ++page) {
        if (page > ShopCatalogQuery::MaxPage)
            co_return PagingLimit();
        const QString path = QString("customization-sets?page=%1&count=%2").arg(page).arg(SetsPageSize);
        const auto rows = ReadStrictly<QList<ShopSet>>(co_await FetchAsync(session, path, token));
        if (rows.IsFailure())
            co_return rows;
        for (const ShopSet& set : rows.Value()) {
            if (set.Id <= 0 || set.ItemCount < 0 || ids.contains(set.Id))
                co_return InvalidData();
            ids += set.Id;
            sets += set;
        }
        if (rows.Value().size() < SetsPageSize)
            m_sets = sets;
    }
    co_return ApiResult<QList<ShopSet>>::Ok(*m_sets);
}

Task<ApiResult<int>> CustomizationFilteredCatalog::FindLastPageAsync(SessionPtr session, ShopCatalogQuery query,
                                                                     CancellationToken token) {
    // Doubles until it meets an empty page, then halves the gap between that and the last full one.
    int lastFull = 0;
    std::optional<int> firstEmpty;
    while (firstEmpty != lastFull + 1) {
        if (lastFull == ShopCatalogQuery::MaxPage)
            co_return PagingLimit();
        const int page =
            firstEmpty ? (lastFull + *firstEmpty) / 2 : std::clamp(2 * lastFull, 1, ShopCatalogQuery::MaxPage);
        const ApiResult<FilteredShopPage> read = co_await GetAsync(session, query, page, token);
        if (read.IsFailure())
            co_return read.Error();
        if (read.Value().RawCount == 0)
            firstEmpty = page;
        else if (read.Value().RawCount < ShopCatalogQuery::PageSize)
            co_return ApiResult<int>::Ok(page);
        else
            lastFull = page;
    }
    co_return ApiResult<int>::Ok(std::max(1, lastFull));
}

std::optional<ApiError> CustomizationFilteredCatalog::Admit(const SessionPtr& session, const CancellationToken& token) {
    if (!session || session->IsEnded())
        return ApiError(ApiErrorKind::SessionChanged, "No current catalog session.");
    if (token.stop_requested())
        return CatalogCancelled();
    if (std::exchange(m_session, session) != session) {
        m_pages.clear();
        m_sets.reset();
    }
    return std::nullopt;
}

Task<ApiResult<QString>> CustomizationFilteredCatalog::FetchAsync(SessionPtr session, QString path,
                                                                  CancellationToken token) {
    const QPointer self(this);
    const auto cancellation = CancellationSource::LinkedTo({token, session->Ended()});
    const ApiResult<QString> answer = co_await m_transport->GetAsync(path, session->Token, cancellation.Token());
    if (session->IsEnded() || (self && m_session != session))
        co_return ApiError(ApiErrorKind::SessionChanged, "Catalog session changed.");
    co_return !self || token.stop_requested() ? CatalogCancelled() : answer;
}

ApiResult<FilteredShopPage> CustomizationFilteredCatalog::ReadPage(const ApiResult<QString>& answer,
                                                                   int category) const {
    const auto rows = ReadStrictly<QList<CatalogRow>>(answer);
    if (rows.IsFailure())
        return rows.Error();
    FilteredShopPage page{.RawCount = int(rows.Value().size())};
    if (page.RawCount > ShopCatalogQuery::PageSize)
        return InvalidData();
    for (const CatalogRow& row : rows.Value()) {
        if (row.Category != category || !row.idItem || row.price < 0)
            return InvalidData();
        const ShopCatalogItem item{row.Category, *row.idItem, row.price, row.source, row.isActive};
        if (!ShopCatalogPolicy::IsPublic(item.GroupId, item.ItemId))
            continue;
        if (!HasOwnArtwork(item)) {
            const ShopCatalogMappingException mismatch(item);
            return ApiError(ApiErrorKind::Parse, mismatch.what(), 0, std::make_exception_ptr(mismatch));
        }
        page.Items += item;
    }
    return ApiResult<FilteredShopPage>::Ok(page);
}

bool CustomizationFilteredCatalog::HasOwnArtwork(const ShopCatalogItem& item) const {
    try {
        return m_resolveLegacySource(item.LegacySource) == item.Key();
    } catch (const std::exception&) {
        return false;
    }
}

} // namespace Dravelin
