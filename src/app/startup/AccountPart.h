#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// A part of what only a signed-in player sees. The first sign-in, or a start that has one stored, makes all of them in
/// the order of their declaration, each in a frame of its own: at once they would hold up the loader.
///
///     AccountPart { id: lobby; source: "Rooms/lobby/RoomLobbyPage"; given: ({ z: Page.Room }) }
class AccountPart : public Component {
    Q_OBJECT
    SETTING(QString, source, {})
    /// Its first properties, read when it is made.
    SETTING(QVariantMap, given, {})
    SHOWN_VALUE(QQuickItem*, item, nullptr)

public:
    AccountPart();
    ~AccountPart() override;

    /// False when there is none left to make.
    static bool MakeNext();
};

} // namespace Dravelin
