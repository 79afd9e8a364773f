#pragma once

#include "account/CustomizationFilteredCatalog.h"
#include "account/MemoryOwnershipView.h"
#include "account/ShopCatalogPolicy.h"
#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "services/hub/AccountContext.h"
#include "shop/CustomizationShopCard.h"
#include "ui/lists/RecordRows.h"

Q_MOC_INCLUDE("shop/CustomizationShopDialog.h")

namespace Dravelin {
struct ShopChangeResult;
}

namespace Dravelin::Shop {

class CustomizationShopDialog;

/// The shop's page: it shows one page of a category at a time, the catalogue's or the player's own items, and makes one
/// change at a time. What the page shows always comes from the server: every change is followed by a new reading.
class CustomizationShopController : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* cards READ Cards CONSTANT)
    REFERENCE(Dravelin::Shop::CustomizationShopDialog, dialog)

    SHOWN_VALUE(QString, playerName, {})
    /// A `CustomizationGroup`.
    SHOWN_VALUE(int, category, CustomizationGroup::Avatar)
    SHOWN_VALUE(int, audience, Everybody)
    /// A `ShopPriceSort`.
    SHOWN_VALUE(int, priceOrder, 0)
    SHOWN_VALUE(bool, ownOnly, false)
    /// The seasons, or the titles of the sets.
    SHOWN_VALUE(QStringList, choices, {})
    SHOWN_VALUE(int, choice, -1)

    SHOWN_VALUE(QString, pageLabel, {})
    SHOWN_VALUE(bool, isFirstPage, true)
    SHOWN_VALUE(bool, isLastPage, true)
    SHOWN_VALUE(bool, loading, false)
    /// Why there is no page to show.
    SHOWN_VALUE(QString, problem, {})
    /// A purchase, or putting an item on or off, is under way.
    SHOWN_VALUE(bool, changing, false)

public:
    enum Audience { Everybody, Men, Women, Sets };
    Q_ENUM(Audience)

    QAbstractItemModel* Cards() { return &m_cards; }

    /// Reads the page anew. Several requests at once are one.
    Q_INVOKABLE void RequestRefresh();
    /// 1 and -1 are the next and the previous page, 2 and -2 the last and the first.
    Q_INVOKABLE void Navigate(int action);
    /// Asks for a page's number.
    Q_INVOKABLE void ChoosePage();

    Q_INVOKABLE void SelectCategory(int group);
    Q_INVOKABLE void SelectAudience(int chosen);
    Q_INVOKABLE void SortByPrice(int order);
    Q_INVOKABLE void ShowOwned(bool own);
    /// The player has chosen the one of `choices` at that index.
    Q_INVOKABLE void SelectorChanged(int index);

    /// A card was tapped: offers to buy the item, or puts it on or off.
    Q_INVOKABLE void Selected(const QString& key);

protected:
    void OnShown() override;
    void OnHidden() override;

private:
    struct Shelf {
        QList<CustomizationShopCard> cards;
        /// Why there are no cards.
        QString problem;
    };
    enum class Change { Buy, PutOn, TakeOff };

    // Reading a page.
    Task<> RefreshAsync();
    Task<Shelf> ReadShelfAsync(AccountContext account, Scope read);
    Task<Shelf> ReadCatalogueAsync(AccountContext account, Scope read);
    Shelf ReadOwned(const MemoryOwnershipView& owned);
    std::optional<MemoryOwnershipView> ReadOwnership(const AccountContext& account) const;
    ShopCatalogQuery Query() const;
    bool ListsSets() const { return !ownOnly && category == CustomizationGroup::Avatar && audience == Sets; }
    bool ListsSeasons() const { return !ownOnly && category <= CustomizationGroup::Frame && !ListsSets(); }
    void BeginAgain();
    void ShowPaging();
    void ShowChoices();

    // Changing what the player owns.
    Task<> ChangeAsync(AccountContext account, CustomizationShopCard card, Change change);
    Task<> ConfirmAsync(AccountContext account, CustomizationShopCard card, Change change, ShopChangeResult result,
                        Scope scope);
    static Task<bool> RefreshBalanceAsync(const AccountContext& account) {
        return account.RefreshProfile(account.Ended());
    }

    RecordRows<CustomizationShopCard, &CustomizationShopCard::key> m_cards;
    std::unique_ptr<CustomizationFilteredCatalog> m_catalog;
    QList<ShopSet> m_sets;
    std::optional<int> m_set;
    int m_season = LatestSeason;
    static constexpr int LatestSeason = 3;

    int m_page = 1;
    /// The page that was read last.
    int m_displayedPage = 1;
    std::optional<int> m_lastPage;
    /// The last page is wanted, whichever it is.
    bool m_wantsLast = false;
    /// Moves on with every new selection.
    int m_selection = 0;

    LoadScope m_read{this};
    /// The gems may have changed, but the server has not told yet to how many. Until it does, nothing can be bought.
    bool m_isWalletPending = false;
};

} // namespace Dravelin::Shop
