#pragma once

#include "net/GameServerLink.h"

namespace Dravelin {

/// The lobby link: the room list, creating and removing rooms, and the user search.
class ServerConnection : public GameServerLink {
    Q_OBJECT

public:
    ServerConnection(NetworkManager& network, const QString& address, int port, const QString& username);

    /// The server has sent its rooms on the present connection.
    bool hasListedRooms = false;

    void Start() { Open(); }
    /// Says goodbye, and never reconnects.
    void End();

private:
    void OnConnected() override;
    void OnAccepted(int accessType) override;
    void OnRefused(const QString& notice) override;
    void OnRequestRejected(const QString& notice) override;
    void OnDropped(bool wasAccepted) override;
    void OnUnreachable() override;
    bool Handle(const RoomMessage& message) override;

    /// While there is a room link, the loader is that link's.
    void EndOwnWait();
    void ReceiveRooms(const Fields& records);
    void ReceiveCreateResult(const QString& result, int gemsCharged);
};

} // namespace Dravelin
