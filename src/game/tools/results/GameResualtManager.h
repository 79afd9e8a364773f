#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The panel that ends a classic game: the winning side's banner over one row for each member of the room. It shows
/// what the board has kept of the game, and lives as long as the main scene.
class GameResualtManager : public Component {
    Q_OBJECT
    ELEMENT(parentInstantiate)
    TEMPLATE(templateResault)
    ELEMENT(bannerDeraz)
    ELEMENT(bannerShahrvand)
    ELEMENT(bannerJack)
    ELEMENT(bannerZudiac)
    ELEMENT(bannerSherlook)

public:
    void Bind();
    /// Leaves the room for the main page.
    Q_INVOKABLE void CloseWindow();

protected:
    void OnCreated() override;
    void OnHidden() override { destroyChildren(parentInstantiate); }

private:
    QQuickItem* BannerOf(int winnerId) const;
};

} // namespace Dravelin
