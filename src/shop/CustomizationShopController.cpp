#include "shop/CustomizationShopController.h"

#include "account/Appearance.h"
#include "account/CustomizationItemsTransport.h"
#include "account/CustomizationSessionCoordinator.h"
#include "assets/AssetDeliveryService.h"
#include "media/AssetSource.h"
#include "services/hub/ServiceHub.h"
#include "settings/AccountMark.h"
#include "shop/CustomizationShopDialog.h"
#include "ui/dialogs/UiPageDialog.h"

namespace Dravelin::Shop {

QML_COMPONENT(CustomizationShopController)

namespace {

const QString ListUnavailable = "خطا در بارگذاری فهرست؛ دوباره تلاش کنید.";
const QString WrongArtwork =
    "فایل‌های دانلودی بازی با فهرست فروشگاه هماهنگ نیستند؛ محتوای بازی باید به‌روز شود.";
const QString BalanceUnavailable = "بروزرسانی موجودی انجام نشد؛ دوباره تلاش کنید.";
const QStringList Seasons{"همهٔ فصل‌ها", "فصل اول", "فصل دوم", "فصل سوم"};

QString ProblemOf(const ApiError& error) {
    try {
        if (error.Exception)
            std::rethrow_exception(error.Exception);
    } catch (const ShopCatalogMappingException& mismatch) {
        Log::Warning("CustomizationShop", QString("No artwork for group %1, item %2, source %3.")
                                              .arg(mismatch.GroupId)
                                              .arg(mismatch.ItemId)
                                              .arg(mismatch.SourceIndex));
        return WrongArtwork;
    } catch (...) {
    }
    Log::Warning("CustomizationShop", "List unavailable: " + error.Message);
    return ListUnavailable;
}

} // namespace

void CustomizationShopController::OnShown() {
    Publish(playerName, CachedAccount().DisplayName);
    ShowChoices();
    RequestRefresh();
}

void CustomizationShopController::OnHidden() {
    if (dialog)
        dialog->Close();
    m_cards.Set({});
}

void CustomizationShopController::RequestRefresh() {
    if (IsActive() && !changing)
        Forget(RefreshAsync());
}

void CustomizationShopController::Navigate(int action) {
    if (changing || loading)
        return;
    m_wantsLast = action == 2;
    if (action == -2)
        m_page = 1;
    else if (!m_wantsLast)
        m_page = std::clamp(m_page + action, 1, m_lastPage.value_or(ShopCatalogQuery::MaxPage));
    RequestRefresh();
}

void CustomizationShopController::ChoosePage() {
    if (changing)
        return;
    const auto ask = [](CustomizationShopController* self) -> Task<> {
        const Scope asking(self, {});
        const auto isSame = [self, selection = self->m_selection] {
            return self->IsActive() && !self->changing && self->m_selection == selection;
        };
        const std::optional<int> page =
            co_await asking(UiPageDialog::Ask(self, self->m_displayedPage, isSame, asking.Token()));
        if (!page || !isSame())
            co_return;
        self->m_page = std::min(*page, self->m_lastPage.value_or(ShopCatalogQuery::MaxPage));
        self->m_wantsLast = false;
        self->RequestRefresh();
    };
    Forget(ask(this));
}

void CustomizationShopController::SelectCategory(int group) {
    if (changing || !ShopCatalogPolicy::IsSupportedGroup(group))
        return;
    Publish(category, group);
    Publish(audience, Everybody);
    m_season = LatestSeason;
    m_set.reset();
    BeginAgain();
}

void CustomizationShopController::SelectAudience(int chosen) {
    if (changing)
        return;
    Publish(audience, chosen);
    BeginAgain();
}

void CustomizationShopController::SortByPrice(int order) {
    if (changing)
        return;
    Publish(priceOrder, order);
    BeginAgain();
}

void CustomizationShopController::ShowOwned(bool own) {
    if (changing)
        return;
    Publish(ownOnly, own);
    BeginAgain();
}

void CustomizationShopController::SelectorChanged(int index) {
    if (changing)
        return;
    if (!ListsSets())
        m_season = index;
    else if (index >= 0 && index < m_sets.size())
        m_set = m_sets[index].Id;
    BeginAgain();
}

void CustomizationShopController::BeginAgain() {
    ++m_selection;
    m_page = m_displayedPage = 1;
    m_lastPage.reset();
    m_wantsLast = false;
    m_cards.Set({});
    ShowChoices();
    RequestRefresh();
}

Task<> CustomizationShopController::RefreshAsync() {
    const auto account = AccountContext::ReadFor(EndpointId::Main);
    if (!account)
        co_return;
    if (dialog)
        dialog->Close();
    const Scope read = m_read.Begin(account->Ended());
    Publish(loading, true);
    Publish(problem, {});
    ShowPaging();
    const auto end = read.AtEnd([this] {
        Publish(loading, false);
        ShowPaging();
    });
    // A further request takes this one's place before anything is sent.
    co_await read(Yield());

    const Shelf shelf = co_await read(ReadShelfAsync(*account, read));
    if (!shelf.problem.isEmpty())
        m_page = m_displayedPage;
    m_wantsLast = false;
    // Another page begins at its top.
    if (m_page != m_displayedPage)
        m_cards.Set({});
    m_displayedPage = m_page;
    Publish(problem, shelf.problem);
    m_cards.Set(shelf.cards);
}

Task<CustomizationShopController::Shelf> CustomizationShopController::ReadShelfAsync(AccountContext account,
                                                                                     Scope read) {
    CustomizationSessionCoordinator* items = ServiceHub::Instance->Customization();
    const bool wasKnown = ReadOwnership(account).has_value();
    if ((co_await read(items->EnsureReadyAsync(account.Session))).IsFailure())
        co_return {{}, ListUnavailable};
    if (const auto owned = ReadOwnership(account); owned && !wasKnown) {
        // Whoever shows what the player wears has found nothing meanwhile.
        account.Account().Change([&](LoginData& profile) { profile.CustomizationModelStr = owned->ToLegacyJson(); });
    }
    if (m_isWalletPending) {
        if (!co_await read(RefreshBalanceAsync(account)))
            co_return {{}, BalanceUnavailable};
        m_isWalletPending = false;
    }
    if (!ownOnly)
        co_return co_await read(ReadCatalogueAsync(account, read));
    const auto owned = ReadOwnership(account);
    co_return owned ? ReadOwned(*owned) : Shelf{{}, ListUnavailable};
}

Task<CustomizationShopController::Shelf> CustomizationShopController::ReadCatalogueAsync(AccountContext account,
                                                                                         Scope read) {
    if (!FindReadyAssets())
        co_return {{}, ListUnavailable};
    if (!m_catalog) {
        auto transport = std::make_shared<ApiCustomizationItemsTransport>(ServiceHub::Instance->Api());
        m_catalog = std::make_unique<CustomizationFilteredCatalog>(std::move(transport), [](int source) {
            const AssetDeliveryService* assets = FindReadyAssets();
            return assets ? assets->Registry()->GetLegacySourceKey(source) : QString();
        });
    }
    if (ListsSets()) {
        const auto sets = co_await read(m_catalog->GetSetsAsync(account.Session, read.Token()));
        if (sets.IsFailure())
            co_return {{}, ProblemOf(sets.Error())};
        m_sets = sets.Value();
        ShowChoices();
        if (!m_set) {
            m_lastPage = m_page = 1;
            co_return {};
        }
    }

    const ShopCatalogQuery query = Query();
    std::optional<FilteredShopPage> page;
    while (!page) {
        if (m_wantsLast) {
            const auto last = co_await read(m_catalog->FindLastPageAsync(account.Session, query, read.Token()));
            if (last.IsFailure())
                co_return {{}, ProblemOf(last.Error())};
            m_lastPage = m_page = last.Value();
        }
        const auto answer = co_await read(m_catalog->GetAsync(account.Session, query, m_page, read.Token()));
        if (answer.IsFailure())
            co_return {{}, ProblemOf(answer.Error())};
        // The page lies beyond the end.
        if (answer.Value().RawCount == 0 && m_page > 1 && !m_wantsLast)
            m_wantsLast = true;
        else
            page = answer.Value();
    }
    if (page->RawCount < ShopCatalogQuery::PageSize)
        m_lastPage = m_page;

    const auto owned = ReadOwnership(account);
    if (!owned)
        co_return {{}, ListUnavailable};
    Shelf shelf;
    for (const ShopCatalogItem& item : page->Items) {
        const bool isOwned = owned->Owns(item.GroupId, item.ItemId);
        const bool isActive = owned->ActivationOf(item.GroupId, item.ItemId) == ActivationKnowledge::Active;
        shelf.cards.append(CustomizationShopCard::Of(item, isOwned, isActive));
    }
    co_return shelf;
}

CustomizationShopController::Shelf CustomizationShopController::ReadOwned(const MemoryOwnershipView& owned) {
    Shelf all;
    for (int index = 0; index < owned.Count(); ++index) {
        const auto [group, item, isActive] = owned.Item(index);
        const bool isAssigned =
            group == CustomizationGroup::Avatar && SelfProfileAppearanceResolver::IsManuallyAssignedAvatar(item);
        if (group == category && !isAssigned)
            all.cards.append(CustomizationShopCard::Of({group, item, 0, -1, true}, true, isActive));
    }
    constexpr int size = ShopCatalogQuery::PageSize;
    m_lastPage = std::max(1, int((all.cards.size() + size - 1) / size));
    m_page = m_wantsLast ? *m_lastPage : std::min(m_page, *m_lastPage);
    return {all.cards.mid((m_page - 1) * size, size), {}};
}

std::optional<MemoryOwnershipView> CustomizationShopController::ReadOwnership(const AccountContext& account) const {
    const auto owned = ServiceHub::Instance->Customization()->Read(account.Session);
    return owned.IsSuccess() && owned.Value().IsOwnershipComplete() ? std::optional(owned.Value()) : std::nullopt;
}

ShopCatalogQuery CustomizationShopController::Query() const {
    const bool isForSomebody = category == CustomizationGroup::Avatar || category == CustomizationGroup::Hand;
    const std::optional<int> gender =
        isForSomebody && (audience == Men || audience == Women) ? std::optional(audience - Men) : std::nullopt;
    const std::optional<int> season = ListsSeasons() && m_season > 0 ? std::optional(m_season) : std::nullopt;
    return ShopCatalogQuery(category, gender, season, ListsSets() ? m_set : std::nullopt, ShopPriceSort(priceOrder));
}

void CustomizationShopController::ShowPaging() {
    Publish(pageLabel, QString("%1/%2").arg(m_displayedPage).arg(m_lastPage ? QString::number(*m_lastPage) : "?"));
    Publish(isFirstPage, m_displayedPage <= 1);
    Publish(isLastPage, m_displayedPage >= m_lastPage.value_or(ShopCatalogQuery::MaxPage));
}

void CustomizationShopController::ShowChoices() {
    if (!ListsSets()) {
        Publish(choices, ListsSeasons() ? Seasons : QStringList());
        Publish(choice, ListsSeasons() ? m_season : -1);
        return;
    }
    QStringList titles;
    for (const ShopSet& set : std::as_const(m_sets))
        titles.append(set.Title);
    const auto chosen = std::ranges::find(m_sets, m_set.value_or(0), &ShopSet::Id);
    const qsizetype index = chosen == m_sets.end() ? 0 : chosen - m_sets.begin();
    m_set = m_sets.isEmpty() ? std::nullopt : std::optional(m_sets[index].Id);
    Publish(choices, titles);
    Publish(choice, int(index));
}

} // namespace Dravelin::Shop
