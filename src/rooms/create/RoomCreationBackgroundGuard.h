#pragma once

#include "core/Throttle.h"
#include "engine/scene/Component.h"
#include "media/appearance/SelfProfileAppearanceContext.h"

namespace Dravelin {

class CreatRoomManager;

/// Keeps a background that the shop sells to its owners and the game's managers, and locks the previews of the create
/// page meanwhile. It lives on that page's element.
class RoomCreationBackgroundGuard : public Component {
    Q_OBJECT
    ELEMENT(backgroundLock)
    ELEMENT(chairLock)

public:
    /// Only a lobby server with client profiles knows of sold backgrounds.
    static bool Enabled();
    static RoomCreationBackgroundGuard* Ensure(CreatRoomManager* page);
    static bool CanCreate(CreatRoomManager* page);

    std::shared_ptr<ISelfProfileAppearanceSource> Source = std::make_shared<GameSelfProfileAppearanceSource>();

    bool Allowed(int background) const;
    void Refresh();

protected:
    void OnFrame() override;

private:
    QPointer<CreatRoomManager> m_owner;
    Throttle m_nextRefresh{0.25};
};

} // namespace Dravelin
