/*
 * Takes a snapshot of the session, its owned items, the assets and the record's avatar, and hands
 * it out only if it is ready at that moment. Holders of an older snapshot take a new one and
 * compare owners to learn whether theirs still counts.
 */
#include "media/appearance/SelfProfileAppearanceContext.h"

#include "media/AssetSource.h"
#include "services/hub/AccountContext.h"
#include "services/hub/ServiceHub.h"

namespace Dravelin {

bool SelfProfileAppearanceContext::IsReady() const {
    return Ownership && Assets && Assets->IsReady() && Ownership->State() == CustomizationLoadState::Ready &&
           Ownership->IsCurrent(Session);
}

// ServerProfileAvatar is left out, so a caller that depends on it has to compare it as well.
bool SelfProfileAppearanceContext::HasSameOwner(const SelfProfileAppearanceContext& other) const {
    return Ownership == other.Ownership && Session == other.Session && Assets == other.Assets;
}

MemoryOwnershipView ISelfProfileAppearanceSource::Owned() const {
    const auto context = TryGetContext();
    return context ? context->Owned() : MemoryOwnershipView();
}

std::optional<SelfProfileAppearanceContext> GameSelfProfileAppearanceSource::TryGetContext() const {
    const auto account = AccountContext::ReadFor(EndpointId::Main);
    if (!account)
        return std::nullopt;
    const SelfProfileAppearanceContext context{ServiceHub::Instance->Customization(), account->Session, FindAssets(),
                                               account->Account().Find()->Avatar};
    return context.IsReady() ? std::optional(context) : std::nullopt;
}

} // namespace Dravelin
