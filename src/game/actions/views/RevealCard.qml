import QtQuick
import Dravelin.Game
import Dravelin.Media
import Dravelin.Ui

// One card of the role reveal. `picture` gets the player's role once the card has turned.
Item {
    id: root

    property bool picked: false
    property bool faceUp: false
    readonly property alias picture: picture
    property real turn: faceUp ? 180 : 0

    signal clicked

    width: 18 * Theme.step
    height: width * 4 / 3
    z: picked ? 2 : 0

    Behavior on turn { enabled: root.picked; NumberAnimation { duration: Theme.calm } }

    ButtonBase {
        id: back
        anchors.fill: parent
        visible: root.turn < 90
        transform: Scale { origin.x: root.width / 2; xScale: Math.cos(root.turn * Math.PI / 180) }
        background: CardBack { pressed: back.down }
        onClicked: root.clicked()
    }
    Item {
        anchors.fill: parent
        visible: root.faceUp
        transform: Scale { origin.x: root.width / 2; xScale: Math.max(0, -Math.cos(root.turn * Math.PI / 180)) }

        Card { anchors.fill: parent; raised: true }
        SelfRolePicture { id: picture; anchors.fill: parent; title: name }
        PlainLabel {
            id: name
            anchors { top: parent.bottom; topMargin: Theme.step; horizontalCenter: parent.horizontalCenter }
            size: Theme.remarkSize
            bold: true
        }
    }
}
