#include "social/profile/collections/ProfileCollectionsContext.h"

#include "account/Appearance.h"
#include "account/CustomizationSessionCoordinator.h"
#include "account/ShopCatalogPolicy.h"
#include "services/hub/ServiceHub.h"

namespace Dravelin::ProfileCollections {

namespace {

std::optional<MemoryOwnershipView> OwnItems(const AccountContext& account) {
    if (!account.IsCurrent())
        return std::nullopt;
    const auto owned = ServiceHub::Instance->Customization()->Read(account.Session);
    return owned.IsSuccess() && owned.Value().IsOwnershipComplete() ? std::optional(owned.Value()) : std::nullopt;
}

/// The older pages read the items from the account's record.
void StoreOwnItems(const AccountContext& account) {
    if (const auto owned = OwnItems(account))
        account.Account().Change([&](LoginData& profile) { profile.CustomizationModelStr = owned->ToLegacyJson(); });
}

Task<ProfileCollectionChange> EnsureReady(AccountContext account) {
    if (!account.IsCurrent())
        co_return {};
    const bool wasKnown = OwnItems(account).has_value();
    const auto ready = co_await ServiceHub::Instance->Customization()->EnsureReadyAsync(account.Session);
    if (ready.IsFailure() || !account.IsCurrent())
        co_return {};
    if (!wasKnown)
        StoreOwnItems(account);
    const auto sync = ProfileAppearanceSync::Of(account.Session);
    const std::optional<int> avatar = co_await sync->RepairAsync(account);
    co_return {.Ready = account.IsCurrent() && !sync->Pending(), .Avatar = avatar};
}

Task<ProfileCollectionChange> Change(AccountContext account, int group, int item, bool active) {
    if (!account.IsCurrent() || !ProfileCollectionsContext::SupportsActivation(group, item))
        co_return {};
    const ShopChangeResult result =
        co_await ServiceHub::Instance->Customization()->SetOwnedActiveAsync(account.Session, group, item, active);
    if (!account.IsCurrent())
        co_return {};
    StoreOwnItems(account);

    const auto sync = ProfileAppearanceSync::Of(account.Session);
    const bool mayBeDone = result.OperationSucceeded() || result.OperationError->OperationMayHaveCompleted;
    std::optional<int> avatar;
    if (mayBeDone && group == CustomizationGroup::Avatar) {
        if (result.OwnershipReady() && result.ConfirmedGem && result.ConfirmedAvatar) {
            avatar = result.ConfirmedAvatar;
            account.Account().Change([&](LoginData& profile) {
                profile.Gem = *result.ConfirmedGem;
                profile.Avatar = *result.ConfirmedAvatar;
            });
        } else {
            sync->Suspect(item);
            avatar = co_await sync->RepairAsync(account);
        }
    }
    co_return {.Succeeded = result.OperationSucceeded(),
               .Ready = result.OwnershipReady() && !sync->Pending(),
               .Avatar = avatar};
}

} // namespace

bool ProfileCollectionsContext::SupportsActivation(int group, int item) {
    return ShopCatalogPolicy::IsSupportedGroup(group) && !ShopCatalogPolicy::IsOwnershipOnly(group) && item >= 0 &&
           !(group == CustomizationGroup::Avatar && SelfProfileAppearanceResolver::IsManuallyAssignedAvatar(item));
}

bool ProfileCollectionsContext::CanMutate() const {
    return OwnItems(*this) && !ProfileAppearanceSync::Of(Session)->Pending();
}

Task<ProfileCollectionChange> ProfileCollectionsContext::EnsureOwnReady() const {
    return EnsureReady(*this);
}

bool ProfileCollectionsContext::ApplyOwnActive(QList<ProfileCollectionItem>& rows) const {
    const auto owned = OwnItems(*this);
    if (!owned)
        return false;
    for (ProfileCollectionItem& row : rows) {
        // Avatars that the server has assigned stay as it says.
        if (row.ItemId >= 0)
            row.Active = owned->ActivationOf(row.Group, row.ItemId) == ActivationKnowledge::Active;
    }
    return true;
}

Task<ProfileCollectionChange> ProfileCollectionsContext::Activate(int group, int item, bool active) const {
    return Change(*this, group, item, active);
}

} // namespace Dravelin::ProfileCollections
