#pragma once

#include "account/CustomizationSessionCoordinator.h"
#include "assets/AssetDeliveryService.h"

#include <QPointer>

namespace Dravelin {

/// The account session, its owned items and the asset service, as they were at one moment.
struct SelfProfileAppearanceContext {
    QPointer<CustomizationSessionCoordinator> Ownership;
    SessionPtr Session;
    QPointer<AssetDeliveryService> Assets;
    /// The avatar in the account's record, which counts only when the server assigned it by hand.
    int ServerProfileAvatar = 0;

    /// The session is still the current one, and both its items and the assets are loaded.
    bool IsReady() const;
    bool HasSameOwner(const SelfProfileAppearanceContext& other) const;
    /// Knows everything while the context is ready.
    MemoryOwnershipView Owned() const { return Ownership->Read(Session).ValueOrDefault(); }
};

class ISelfProfileAppearanceSource {
public:
    virtual ~ISelfProfileAppearanceSource() = default;
    /// A context that is ready, or none.
    virtual std::optional<SelfProfileAppearanceContext> TryGetContext() const = 0;
    /// Without a context nothing is known.
    MemoryOwnershipView Owned() const;
};

/// The context of the signed-in account, from the service hub.
class GameSelfProfileAppearanceSource final : public ISelfProfileAppearanceSource {
public:
    std::optional<SelfProfileAppearanceContext> TryGetContext() const override;
};

} // namespace Dravelin
