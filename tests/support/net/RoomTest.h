#pragma once

#include "tests/support/local/LocalServersTest.h"
#include "tests/support/net/RoomDriver.h"

namespace Dravelin {

/// A scene test whose client can sit in a local room. A fixture with a scene of its own, such as the whole main scene,
/// holds a RoomDriver instead.
class RoomTest : public LocalServersTest {
public:
    /// Loads a scene with GameState, UIManager, GameAudio, NetworkManager, ProfanityFilter, toast and loader, and
    /// `children` between them. `imports` are whole lines.
    QQuickItem* LoadNetworkScene(const QString& children = {}, const QString& imports = {});

    static NetworkManager& Network() { return *NetworkManager::instance; }

    RoomDriver room{*this, *servers};
};

} // namespace Dravelin
