#include "kept/pages/CustomizationPresenter.h"

#include "account/ShopCatalogPolicy.h"
#include "kept/pages/CustomizationUI.h"
#include "services/legacy/CustomizationManager.h"
#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "ui/lists/Rows.h"

namespace Dravelin {

QML_COMPONENT(CustomizationPresenter)

namespace {

constexpr int AvatarsOnPage = 32;
constexpr std::pair SecondSetPages{1, 17};
constexpr std::pair MenPages{18, 42};
constexpr std::pair WomenPages{43, 67};

CustomizationManager& Catalogue() {
    return *CustomizationManager::instance;
}

int& Page() {
    return Catalogue().CurentPageAvatars;
}

int PageCount(qint64 items) {
    return std::max(1, int((items + AvatarsOnPage - 1) / AvatarsOnPage));
}

} // namespace

void CustomizationPresenter::OnCreated() {
    // The list that is loaded may be another page, left open by the account before.
    curentPageAvatatChanged = std::exchange(Page(), MenPages.first) != MenPages.first;
    connect(UIManager::instance, &UIManager::pageInfoChanged, this, &CustomizationPresenter::BindCustomization);
}

void CustomizationPresenter::BindCustomization() {
    if (!IsActive())
        return;
    NextRead();
    customizConfigUser =
        ParseRecord<QList<CustomizeConfig>>(CachedAccount().CustomizationModelStr).value_or(QList<CustomizeConfig>());
    const bool ownOnly = isChecked(tglMyBuy);
    if (std::exchange(lastStatetglMyBuy, ownOnly) != ownOnly) {
        Page() = 1;
        curentPageAvatatChanged = true;
    }
    ShowPaging();

    const bool isLoaded = !m_fetchFailed && !Catalogue().Customizes.isEmpty();
    if (isLoaded && (ownOnly || !curentPageAvatatChanged))
        return DrawCustomization();
    MorvaneService::instance->GetCustomizationServer(Continuing([this](const auto& items) {
        Catalogue().Customizes = items.value_or(QList<Customize>());
        m_fetchFailed = !items;
        curentPageAvatatChanged = false;
        DrawCustomization();
        return !m_fetchFailed;
    }));
}

void CustomizationPresenter::DrawCustomization() {
    QList<Customize>& items = Catalogue().Customizes;
    if (isChecked(tglMyBuy)) {
        items.removeIf([](const Customize& item) { return item.Category == CustomizationGroup::Avatar; });
        items += MorvaneService::GenerateBuyAvatars(OwnAvatars().mid((Page() - 1) * AvatarsOnPage, AvatarsOnPage));
    }

    const QList<QQuickItem*> parentOfGroup{parentAvatars, parentAvatarFrames, parentTombstones, parentEmojies};
    for (QQuickItem* parent : parentOfGroup)
        destroyChildren(parent);
    const QList<CustomizeCustom>& animations = Catalogue().CustomizesCustom;
    for (const Customize& item : std::as_const(items)) {
        QQuickItem* parent = parentOfGroup.value(item.Category);
        if (!parent)
            continue;
        auto& row = AddRow<CustomizationUI>(templateCustomization, parent);
        const auto animated = std::ranges::find_if(animations, [&](const CustomizeCustom& custom) {
            return custom.Category == item.Category && custom.idItem == item.idItem;
        });
        if (animated != animations.end())
            row.BindUICustom(item, *animated, customizConfigUser, parent);
        else
            row.BindUI(item, customizConfigUser, parent);
    }

    setPictureKey(imgCustomization, WornPicture(CustomizationGroup::Avatar));
    setPictureKey(imgFrameCustomization, WornPicture(CustomizationGroup::Frame));
    setRichText(txtCustmozationDisplayname, CachedAccount().DisplayName);
}

void CustomizationPresenter::GotoNextPage() {
    SetupAvatarSession();
    if (Page() < MaxAvatarPage)
        MoveTo(Page() + 1);
}

void CustomizationPresenter::GotoPrePage() {
    SetupAvatarSession();
    if (Page() > MinAvatarPage)
        MoveTo(Page() - 1);
}

void CustomizationPresenter::GotoLastPage() {
    SetupAvatarSession();
    MoveTo(MaxAvatarPage);
}

void CustomizationPresenter::GotoFirstPage() {
    SetupAvatarSession();
    MoveTo(MinAvatarPage);
}

void CustomizationPresenter::SetupAvatarSession() {
    if (!isChecked(tglMyBuy))
        std::tie(MinAvatarPage, MaxAvatarPage) = !ShowsFirstSet()          ? SecondSetPages
                                                 : isChecked(tglAvatarMan) ? MenPages
                                                                           : WomenPages;
}

void CustomizationPresenter::MoveTo(int page) {
    curentPageAvatatChanged |= std::exchange(Page(), page) != page;
}

void CustomizationPresenter::ShowPaging() {
    const bool ownOnly = isChecked(tglMyBuy);
    const int pages = PageCount(ownOnly ? OwnAvatars().size() : GameState::instance->baseINFO.AvatarsCount);
    SetupAvatarSession();
    if (ownOnly) {
        MinAvatarPage = 1;
        MaxAvatarPage = pages;
        MoveTo(std::min(Page(), pages));
    }
    setShown(dropDownAvatarSession, !ownOnly);
    setShown(tglAvatarMan, !ownOnly && ShowsFirstSet());
    setShown(tglAvatarWoman, !ownOnly && ShowsFirstSet());
    setText(txtCustmozationcurentPage, QString("%1/%2").arg(Page()).arg(pages));
    Publish(isFirstPage, Page() <= MinAvatarPage);
    Publish(isLastPage, Page() >= MaxAvatarPage);
}

QList<CustomizeConfig> CustomizationPresenter::OwnAvatars() const {
    QList<CustomizeConfig> avatars = customizConfigUser;
    avatars.removeIf(
        [](const CustomizeConfig& item) { return item.idGroup != CustomizationGroup::Avatar || !item.isBuy; });
    return avatars;
}

QString CustomizationPresenter::WornPicture(int category) const {
    const auto worn = std::ranges::find_if(
        customizConfigUser, [&](const CustomizeConfig& item) { return item.idGroup == category && item.isActive; });
    return worn == customizConfigUser.end() ? QString() : ShopCatalogPolicy::Key(category, worn->idItem);
}

} // namespace Dravelin
