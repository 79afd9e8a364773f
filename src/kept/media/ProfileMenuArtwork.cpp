#include "kept/media/ProfileMenuArtwork.h"

namespace Dravelin {

QML_COMPONENT(ProfileMenuArtwork)

void ProfileMenuArtwork::Configure(DeliveredSpriteView* target, const QString& key) {
    VisibleCatalogSpriteView::Configure(target);
    catalogKey = key;
    if (IsActive())
        Bind(key);
}

void ProfileMenuArtwork::OnShown() {
    if (!catalogKey.isEmpty())
        Bind(catalogKey);
}

} // namespace Dravelin
