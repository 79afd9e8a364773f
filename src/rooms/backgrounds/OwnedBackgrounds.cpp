#include "rooms/backgrounds/OwnedBackgrounds.h"

#include "account/ShopCatalogPolicy.h"
#include "media/appearance/SelfProfileAppearanceContext.h"

namespace Dravelin {

OwnedBackgrounds::OwnedBackgrounds(const ISelfProfileAppearanceSource& source) {
    if (const auto context = source.TryGetContext()) {
        if (const auto items = context->ReadOwnership(); items.IsSuccess())
            m_items = items.Value();
    }
}

bool OwnedBackgrounds::Contains(int id) const {
    return m_items.IsOwnershipComplete(CustomizationGroup::RoomBackground) &&
           m_items.OwnershipOf(CustomizationGroup::RoomBackground, id) == OwnershipKnowledge::Owned;
}

} // namespace Dravelin
