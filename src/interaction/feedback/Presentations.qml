import QtQuick
import Dravelin.Game
import Dravelin.Interaction
import Dravelin.Ui

// What a newer game tells over its table. It speaks of players, so it stands between the seats. While a panel stands
// there, the board shows what is `told` elsewhere.
Item {
    id: root

    readonly property rect clearing: GamePlayManager.instance.clearing
    readonly property var told: [...answer.told, ...notice.told, ...presentation.told]

    anchors.fill: parent

    InteractionPresentationPlayer { message: presentation.view; inquiry: answer.view; loopback: notice.view }
    Item {
        x: root.clearing.x
        y: root.clearing.y
        width: root.clearing.width
        height: root.clearing.height
        opacity: TableSight.instance.hasPanel ? 0 : 1
        enabled: !TableSight.instance.hasPanel

        // The middle belongs to whoever has the floor, unless the news would cover an answer that only this player gets.
        MessageWindow { id: presentation; place: answer.visible ? 0.5 : 0 }
        MessageWindow { id: answer; place: 0; iconName: "policy"; tint: Theme.independent }
        MessageWindow { id: notice; place: 1; iconName: "notifications"; tint: Theme.gem }
    }
}
