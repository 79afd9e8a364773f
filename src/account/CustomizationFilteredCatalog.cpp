/*
 * Reads the shop's pages and sets for one session, checks their rows and keeps what it has read.
 * GetAsync and GetSetsAsync first pass Admit, which drops everything kept when the session is
 * another one. FindLastPageAsync probes through GetAsync, so its probes use and fill the same kept
 * pages. FetchAsync does the waiting, and its callers touch members afterwards only when it
 * succeeded, since a failure may mean that the catalogue is gone.
 */
#include "account/CustomizationFilteredCatalog.h"

#include "account/ShopCatalogPolicy.h"
#include "api/UserBackend.h"
#include "core/Contract.h"

namespace Dravelin {

namespace {

constexpr size_t KeptPages = 8;
constexpr int SetsPageSize = 96;

constexpr ServiceCodes Codes{"Catalog cancelled.", "Invalid catalog data."};

struct CatalogRow {
    int price = 0;
    int Category = 0;
    int source = 0;
    bool isActive = false;
    int idItem = 0;
    RECORD(price | AtLeast(0), Category, source, isActive | OrDefault(), idItem)
};

ApiError CatalogCancelled() {
    return {ApiErrorKind::Cancelled, Codes.Cancelled};
}

ApiError PagingLimit() {
    return {ApiErrorKind::LimitExceeded, "Catalog paging limit reached."};
}

// A resolver that throws counts as a mismatch, so ReadPage reports both cases with the same
// exception, which carries the item.
bool HasOwnArtwork(const ShopCatalogItem& item, const CustomizationFilteredCatalog::SourceResolver& keyOf) {
    try {
        return keyOf(item.LegacySource) == item.Key();
    } catch (const std::exception&) {
        return false;
    }
}

FilteredShopPage ReadPage(const QString& answer, int category,
                          const CustomizationFilteredCatalog::SourceResolver& keyOf) {
    const auto rows = Contract().Read<QList<CatalogRow>>(answer);
    Require(rows.size() <= ShopCatalogQuery::PageSize, "The page is too long.");
    // RawCount counts the rows before any are left out: five rows, two of them not public, give a
    // RawCount of 5 and three items. The search for the last page depends on this difference.
    FilteredShopPage page{.RawCount = int(rows.size())};
    for (const CatalogRow& row : rows) {
        Require(row.Category == category, "The item is of another category.");
        const ShopCatalogItem item{row.Category, row.idItem, row.price, row.source, row.isActive};
        // Items that are not public are skipped before their artwork is compared, so a wrong
        // source among them does not spoil the page. One mismatch on a public item gives up the
        // whole page.
        if (!ShopCatalogPolicy::IsPublic(item.GroupId, item.ItemId))
            continue;
        if (!HasOwnArtwork(item, keyOf))
            throw ShopCatalogMappingException(item);
        page.Items += item;
    }
    return page;
}

} // namespace

CustomizationFilteredCatalog::CustomizationFilteredCatalog(std::shared_ptr<ICustomizationItemsTransport> transport,
                                                           SourceResolver resolveLegacySource)
    : m_transport(std::move(transport)), m_resolveLegacySource(std::move(resolveLegacySource)) {
    // The members are tested because the arguments have already been moved from. The exception
    // names the missing argument, the transport first if both are missing.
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
    // A hit does not move the page within the queue, so the page that was read first leaves first,
    // however often it is asked for. With KeptPages at 8, the ninth one stored pushes out the
    // oldest.
    for (const auto& [keptPath, keptPage] : m_pages) {
        if (keptPath == path)
            co_return ApiResult<FilteredShopPage>::Ok(keptPage);
    }

    // The reader holds copies of the category and the resolver instead of `this`, since the
    // catalogue may be destroyed while the answer is awaited.
    const auto read = [category = query.Category(), keyOf = m_resolveLegacySource](const QString& answer) {
        return ReadPage(answer, category, keyOf);
    };
    const ApiResult<FilteredShopPage> result = co_await FetchAsync(session, path, token, read);
    if (result.IsFailure())
        co_return result;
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
    // `m_sets` is looked at again after every page, so a call that finds the list already
    // completed by another call stops and returns that one.
    for (int page = 1; !m_sets; ++page) {
        if (page > ShopCatalogQuery::MaxPage)
            co_return PagingLimit();
        const QString path = QString("customization-sets?page=%1&count=%2").arg(page).arg(SetsPageSize);
        // Each page is checked together with those before it, so a set that comes again on a later
        // page fails the call. `sets` grows only after a success.
        const auto longer = co_await FetchAsync(session, path, token, [sets](const QString& answer) {
            const QList<ShopSet> all = sets + Contract().Read<QList<ShopSet>>(answer);
            Require(Distinct(&ShopSet::Id).ProblemWith(all).empty(), "A set comes twice.");
            return all;
        });
        if (longer.IsFailure())
            co_return longer;
        sets = longer.Value();
        // A total below the full count ends the list: 96 sets after page 1 ask for page 2, and 100
        // after page 2 are fewer than 192. If page 2 is empty, 96 is still below 192 and the loop
        // ends.
        if (sets.size() < page * SetsPageSize)
            m_sets = sets;
    }
    co_return ApiResult<QList<ShopSet>>::Ok(*m_sets);
}

Task<ApiResult<int>> CustomizationFilteredCatalog::FindLastPageAsync(SessionPtr session, ShopCatalogQuery query,
                                                                     CancellationToken token) {
    // Doubles until it meets an empty page, then halves the gap between that and the last full one.
    int lastFull = 0;
    std::optional<int> firstEmpty;
    // If pages 1 to 5 are full and MaxPage allows it, the probes are 1, 2, 4, 8, 6 and 5; then the
    // first empty page, 6, follows the last full one and 5 is returned.
    while (firstEmpty != lastFull + 1) {
        // Without this stop the clamp would yield MaxPage again and again, as a full last page
        // never sets `firstEmpty`.
        if (lastFull == ShopCatalogQuery::MaxPage)
            co_return PagingLimit();
        const int page =
            firstEmpty ? (lastFull + *firstEmpty) / 2 : std::clamp(2 * lastFull, 1, ShopCatalogQuery::MaxPage);
        const ApiResult<FilteredShopPage> read = co_await GetAsync(session, query, page, token);
        if (read.IsFailure())
            co_return read.Error();
        // The raw count decides, because a page whose rows were all left out as not public still
        // has pages after it. A page that is partly filled must be the last one, so it ends the
        // search at once.
        if (read.Value().RawCount == 0)
            firstEmpty = page;
        else if (read.Value().RawCount < ShopCatalogQuery::PageSize)
            co_return ApiResult<int>::Ok(page);
        else
            lastFull = page;
    }
    // An empty first page leaves `lastFull` at 0, which is raised to 1.
    co_return ApiResult<int>::Ok(std::max(1, lastFull));
}

std::optional<ApiError> CustomizationFilteredCatalog::Admit(const SessionPtr& session, const CancellationToken& token) {
    if (!session || session->IsEnded())
        return ApiError(ApiErrorKind::SessionChanged, "No current catalog session.");
    if (token.stop_requested())
        return CatalogCancelled();
    // The refusals above come first, so a call with an ended session or a cancelled token leaves
    // the kept pages and sets alone.
    if (std::exchange(m_session, session) != session) {
        m_pages.clear();
        m_sets.reset();
    }
    return std::nullopt;
}

template <class Reader, class T>
Task<ApiResult<T>> CustomizationFilteredCatalog::FetchAsync(SessionPtr session, QString path, CancellationToken token,
                                                            Reader read) {
    const QPointer self(this);
    const auto cancellation = CancellationSource::LinkedTo({token, session->Ended()});
    const UserBackend backend({m_transport, session->Token}, Codes);
    const ApiResult<T> answer = co_await backend.Read(path, cancellation.Token(), read);
    // The session is tested first because its end also cancels the linked token, and the answer
    // alone might then only say cancelled. `m_session` may be read only while `self` still stands.
    if (session->IsEnded() || (self && m_session != session))
        co_return ApiError(ApiErrorKind::SessionChanged, "Catalog session changed.");
    // A cancelled token discards even an answer that arrived in full.
    co_return !self || token.stop_requested() ? CatalogCancelled() : answer;
}

} // namespace Dravelin
