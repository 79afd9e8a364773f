#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

struct PermissionCallbacks {
    Action granted;
    Action denied;
    Action deniedAndDontAskAgain;
};

/// Tests and asks for the microphone permission, and tells the player how it went.
class RequestPermissionScript : public Component {
    Q_OBJECT
    SCENE_INSTANCE(RequestPermissionScript, instance)

public:
    Q_INVOKABLE static bool CheckMicPermision();
    /// Answers every outcome with a notice.
    Q_INVOKABLE static void GetMicPermision();
    /// When the permission is there already it only says so.
    static void GetMicPermision(const PermissionCallbacks& callbacks);
    /// Answers only a grant with a notice.
    Q_INVOKABLE static void EnableMicPermission();
};

} // namespace Dravelin
