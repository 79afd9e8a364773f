#pragma once

#include "api/GemTurn.h"
#include "net/GameServerLink.h"

#include <QSet>
#include <QUuid>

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

    /// Sends a message of Message::CreateMessageCreateRoom. The turn is held until the answer.
    void OrderRoom(const QString& message, GemTurn turn);
    /// The player waits no longer for the answer. If the room stands all the same, the list of rooms will tell.
    void GiveUpOrder();

private:
    struct RoomOrder {
        /// None once the player has given the room up.
        GemTurn turn;
        /// The rooms that the player had before this one was ordered.
        QSet<QUuid> known;
    };

    void OnConnected() override;
    void OnAccepted(int accessType) override;
    void OnRefused(const QString& notice) override;
    void OnRequestRejected(const QString& notice) override;
    void OnDropped(bool wasAccepted) override;
    bool Handle(const RoomMessage& message) override;

    /// While there is a room link, the wait is that link's.
    void EndOwnWait();
    void ReceiveRooms(const Fields& records);
    void ReceiveCreateResult(const QString& result, int gemsCharged);
    void FindGivenUpRoom();
    void TellRoomMade();

    /// The room that was ordered, until it is certain whether it was made.
    std::optional<RoomOrder> m_order;
};

} // namespace Dravelin
