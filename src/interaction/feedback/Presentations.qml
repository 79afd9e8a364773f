import QtQuick
import Dravelin.Game
import Dravelin.Interaction
import Dravelin.Ui

// What a newer game tells over its table. It speaks of players, so it stands between the seats, where it leaves the lower
// part to a panel; and a notice, which may come while the player chooses, over the table's header.
Item {
    id: root

    property Item noticeLayer: root
    readonly property rect clearing: GamePlayManager.instance.clearing

    anchors.fill: parent

    InteractionPresentationPlayer { message: presentation.view; inquiry: answer.view; loopback: notice.view }
    Item {
        x: root.clearing.x
        y: root.clearing.y
        width: root.clearing.width
        height: root.clearing.height

        MessageWindow { id: presentation; place: 0 }
        MessageWindow { id: answer; place: 0; iconName: "policy"; tint: Theme.independent }
    }
    MessageWindow { id: notice; parent: root.noticeLayer; place: 0; iconName: "notifications"; tint: Theme.gem }
}
