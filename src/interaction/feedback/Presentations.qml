import QtQuick
import Dravelin.Game
import Dravelin.Interaction
import Dravelin.Ui

// What a newer game tells over its table. It speaks of players, so it stands between the seats; while the player is `asked`
// something there, it stands above them.
Item {
    id: root

    property bool asked: false
    readonly property rect clearing: GamePlayManager.instance.clearing
    readonly property rect place: asked ? Qt.rect(0, 0, width, clearing.y) : clearing

    anchors.fill: parent

    InteractionPresentationPlayer { message: presentation.view; inquiry: answer.view; loopback: notice.view }
    Item {
        x: root.place.x
        y: root.place.y
        width: root.place.width
        height: root.place.height

        // The middle belongs to whoever has the floor, unless the news would cover an answer that only this player gets.
        MessageWindow { id: presentation; place: answer.visible ? 0.5 : 0 }
        MessageWindow { id: answer; place: 0; iconName: "policy"; tint: Theme.independent }
        MessageWindow { id: notice; place: root.asked ? 0 : 1; iconName: "notifications"; tint: Theme.gem }
    }
}
