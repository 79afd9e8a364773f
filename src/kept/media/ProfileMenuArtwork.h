#pragma once

#include "media/pictures/VisibleCatalogSpriteView.h"

namespace Dravelin {

/// A picture whose key the scene gives, bound anew whenever it is shown.
class ProfileMenuArtwork : public VisibleCatalogSpriteView {
    Q_OBJECT
    SETTING(QString, catalogKey, {})

public:
    void Configure(DeliveredSpriteView* target, const QString& key);

protected:
    void OnShown() override;
};

} // namespace Dravelin
