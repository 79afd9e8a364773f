import QtQuick
import Dravelin.Game
import Dravelin.Rooms
import Dravelin.Table

// What the lobby, the game and the results share: the room's layout and the panels on a member. It stands in the main
// scene over those three pages.
Item {
    readonly property alias playerActions: member.entries
    readonly property alias moderatorActions: member.moderatorEntries

    anchors.fill: parent

    DynamicRoomManager {}
    RoomSeating {}
    PlayerPanel { id: member }
    AdminForm {}
    ReportLobbyView {}
}
