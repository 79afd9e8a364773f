#include "social/profile/collections/ProfileAppearanceSync.h"

#include "account/CustomizationService.h"
#include "account/ShopCatalogPolicy.h"
#include "api/GemTurn.h"

namespace Dravelin::ProfileCollections {

std::shared_ptr<ProfileAppearanceSync> ProfileAppearanceSync::Of(const SessionPtr& session) {
    static std::weak_ptr<CustomizationSession> owner;
    static std::shared_ptr<ProfileAppearanceSync> sync;
    if (!sync || owner.lock() != session) {
        owner = session;
        sync = std::make_shared<ProfileAppearanceSync>();
    }
    return sync;
}

void ProfileAppearanceSync::Suspect(int avatar) {
    m_avatar = avatar;
    ++m_revision;
}

Task<std::optional<int>> ProfileAppearanceSync::RepairAsync(AccountContext account) {
    constexpr int attempts = 2;
    const auto self = shared_from_this();
    const auto known = [&] {
        const std::shared_ptr<const LoginData> profile = account.Account().Find();
        return profile ? std::optional(std::pair(profile->Gem, profile->Avatar)) : std::nullopt;
    };
    for (int attempt = 0; Pending() && attempt < attempts; ++attempt) {
        // Another call may be changing the gems, and this would bring back those of before.
        const GemTurn turn = co_await NextGemTurn();
        const quint64 revision = m_revision;
        const auto before = known();
        if (!Pending() || !before)
            co_return std::nullopt;
        const CustomizationService service(account.Backend(), account.Session);
        const auto state = co_await service.ReadChangeStateAsync(CustomizationGroup::Avatar, *m_avatar);
        if (state.IsFailure() || revision != m_revision)
            co_return std::nullopt;
        if (known() != before)
            continue;
        const bool isApplied = account.Account().Change([&](LoginData& profile) {
            profile.Gem = state.Value().Gem;
            profile.Avatar = state.Value().Avatar;
        });
        if (!isApplied)
            co_return std::nullopt;
        m_avatar.reset();
        co_return state.Value().Avatar;
    }
    co_return std::nullopt;
}

} // namespace Dravelin::ProfileCollections
