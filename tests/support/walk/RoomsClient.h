#pragma once

#include "tests/support/net/RoomDriver.h"
#include "tests/support/walk/ClientWalk.h"

namespace Dravelin {

/// The whole client, with the steps that lead to the rooms of the local server.
class RoomsClient : public ClientWalk {
public:
    /// From the main page to the filled room list.
    void OpenRoomList();
    void LaunchToRoomList();
    /// A room of somebody else's, unless the plan names a creator.
    Local::Room& OpenRoom(Local::RoomPlan plan, int seated = 0);
    /// Lets time pass until a notice or any other shown text contains this.
    void ExpectText(const QString& text);
    /// Lets the calls that are under way end, and the last notice go.
    void PassNotice();

    static QString Button(const char* name, const Local::Room& room);
    static NetworkManager& Network() { return *NetworkManager::instance; }

    RoomDriver driver{*this, *servers};
};

} // namespace Dravelin
