#include "media/appearance/SelfProfileAppearanceContext.h"

#include "account/SessionEndWatch.h"
#include "media/AssetSource.h"
#include "services/hub/ServiceHub.h"
#include "settings/GameState.h"

namespace Dravelin {

bool SelfProfileAppearanceContext::IsReady() const {
    return Ownership && Assets && Assets->IsReady() && Ownership->State() == CustomizationLoadState::Ready &&
           Ownership->IsCurrent(Session);
}

bool SelfProfileAppearanceContext::HasSameOwner(const SelfProfileAppearanceContext& other) const {
    return Ownership == other.Ownership && Session == other.Session && Assets == other.Assets;
}

std::optional<SelfProfileAppearanceContext> GameSelfProfileAppearanceSource::TryGetContext() const {
    const ServiceHub* hub = ServiceHub::Instance;
    const GameState* game = GameState::instance;
    const auto session = CurrentAccountSession();
    if (!session || !hub->IsActive() || !game || !game->IsActive())
        return std::nullopt;
    const auto account = game->AccountIfStill(session->UserId, session->Token);
    if (!account || !account->LoginOk)
        return std::nullopt;

    const SelfProfileAppearanceContext context{hub->Customization(), session, FindAssets(), account->Avatar};
    return context.IsReady() ? std::optional(context) : std::nullopt;
}

} // namespace Dravelin
