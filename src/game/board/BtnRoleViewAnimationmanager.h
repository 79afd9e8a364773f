#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Flips the player's own role card. Each side is a button that animates itself by its `isFront` property.
class BtnRoleViewAnimationmanager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(BtnRoleViewAnimationmanager, instance)
    ELEMENT(controllerFront)
    ELEMENT(controllerBack)

public:
    bool isFront = true;

    Q_INVOKABLE void Switch() { Turn(!isFront); }
    void ResetState() { Turn(false); }

protected:
    void OnStarted() override { Turn(isFront); }

private:
    void Turn(bool front);
};

} // namespace Dravelin
