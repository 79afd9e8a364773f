#pragma once

#include "table/cards/GameItem.h"
#include "table/layout/DynamicRoomManager.h"
#include "talk/room/ZVoip.h"
#include "tests/support/net/RoomTest.h"

namespace Dravelin {

/// A client with the room's lobby page and its tools, and a bare table for the game.
class LobbyTest : public RoomTest {
public:
    LobbyTest();
    /// With this QML in place of the bare table.
    explicit LobbyTest(QString gamePage);
    /// For after a restart.
    void LoadRoomScene();

    /// Signs in with a session and waits for the delivered art, which the other tests do without.
    void DeliverArt(int accessType = 0);
    /// Starts a game and shows its table with the members' cards.
    void PlayGame();
    /// Tells the client that exactly these are in the room.
    void ListMembers(const QList<RoomUser>& members);
    static RoomUser Member(int seat, const QString& displayName = "بازیکن");

    static DynamicRoomManager& Layout() { return *DynamicRoomManager::instance; }
    /// Throws when the seat has none.
    static GameItem& Card(int seat);
    /// Strokes the shown swipe pad from its centre.
    void Swipe(QPointF by);

private:
    QString m_gamePage;
};

} // namespace Dravelin
