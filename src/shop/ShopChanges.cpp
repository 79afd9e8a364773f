#include "account/CustomizationSessionCoordinator.h"
#include "services/hub/ServiceHub.h"
#include "shop/CustomizationShopController.h"
#include "shop/CustomizationShopDialog.h"
#include "ui/Toast.h"

// What the shop does when a card is tapped.

namespace Dravelin::Shop {

namespace {

constexpr int TooFewGems = -5;

QString Outcome(const ShopChangeResult& result, const CustomizationShopCard& card, bool isPutOn) {
    if (!result.OwnershipReady())
        return "بروزرسانی مالکیت انجام نشد؛ دوباره تلاش کنید.";
    if (result.OperationError) {
        if (result.OperationError->OperationMayHaveCompleted)
            return "پاسخ عملیات قطعی نبود؛ وضعیت حساب دوباره بررسی شد.";
        return result.OperationError->ServiceCode == TooFewGems ? "الماس کافی ندارید."
                                                                : "عملیات انجام نشد؛ دوباره تلاش کنید.";
    }
    if (ShopCatalogPolicy::IsOwnershipOnly(card.group))
        return "خرید انجام شد.";
    return isPutOn ? "آیتم فعال شد." : "آیتم غیرفعال شد.";
}

} // namespace

void CustomizationShopController::Selected(const QString& key) {
    const auto account = AccountContext::ReadFor(EndpointId::Main);
    const int row = m_cards.IndexOf(key);
    if (changing || m_isWalletPending || !account || row < 0)
        return;
    const CustomizationShopCard card = m_cards.Records()[row];
    const auto owned = ReadOwnership(*account);
    if (!owned)
        return RequestRefresh();

    if (owned->Owns(card.group, card.item)) {
        const bool isActive = owned->ActivationOf(card.group, card.item) == ActivationKnowledge::Active;
        if (card.canTap && (!isActive || ShopCatalogPolicy::IsMultiSelect(card.group)))
            Forget(ChangeAsync(*account, card, isActive ? Change::TakeOff : Change::PutOn));
    } else if (!card.isForSale) {
        Toast::Show("این آیتم برای خرید در دسترس نیست.");
    } else {
        dialog->Show(card, [this, account = *account, card] {
            if (account.IsCurrent())
                Forget(ChangeAsync(account, card, Change::Buy));
        });
    }
}

Task<> CustomizationShopController::ChangeAsync(AccountContext account, CustomizationShopCard card, Change change) {
    CustomizationSessionCoordinator* items = ServiceHub::Instance ? ServiceHub::Instance->Customization() : nullptr;
    if (changing || !items)
        co_return;
    const Scope scope(this, account.Ended());
    Publish(changing, true);
    const auto end = scope.AtEnd([this] {
        Publish(changing, false);
        RequestRefresh();
    });

    const ShopChangeResult result =
        co_await scope(change == Change::Buy ? items->BuyOrActivateAsync(account.Session, card.group, card.item)
                                             : items->SetOwnedActiveAsync(account.Session, card.group, card.item,
                                                                          change == Change::PutOn));
    co_await scope(ConfirmAsync(account, card, change, result, scope));
}

Task<> CustomizationShopController::ConfirmAsync(AccountContext account, CustomizationShopCard card, Change change,
                                                 ShopChangeResult result, Scope scope) {
    const bool mayBeDone = result.OperationSucceeded() || result.OperationError->OperationMayHaveCompleted;
    const bool changesProfile = change == Change::Buy || card.group == CustomizationGroup::Avatar;
    const bool isConfirmed = result.OwnershipReady() && result.ConfirmedGem && result.ConfirmedAvatar;
    const auto owned = ReadOwnership(account);
    account.Account().Change([&](LoginData& profile) {
        if (owned)
            profile.CustomizationModelStr = owned->ToLegacyJson();
        if (mayBeDone && changesProfile && isConfirmed) {
            profile.Gem = *result.ConfirmedGem;
            profile.Avatar = *result.ConfirmedAvatar;
        }
    });
    if (mayBeDone && changesProfile && !isConfirmed) {
        m_isWalletPending = true;
        m_isWalletPending = !co_await scope(RefreshBalanceAsync(account));
        if (m_isWalletPending) {
            Toast::Show("نتیجهٔ خرید را با بروزرسانی موجودی بررسی کنید؛ دوباره تلاش کنید.");
            // Nothing more is known than that.
            if (!result.OperationSucceeded())
                co_return;
        }
    }
    Toast::Show(Outcome(result, card, change != Change::TakeOff));
}

} // namespace Dravelin::Shop
