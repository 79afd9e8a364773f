import QtQuick
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Ui

// An ability's place in a tray, with the disc that the player drags from there.
Item {
    id: root

    property string title
    property string emblem
    property int tone
    readonly property string hint: "ابزار را بکشید و روی یک بازیکن رها کنید"

    width: 15 * Theme.step
    height: Theme.touch + 2 * Theme.margin
    z: token.canMove ? 1 : 0

    ItemMoveSelect { id: token; piece: piece }
    Entrance { id: entrance }
    Rectangle {
        anchors.centerIn: parent
        width: Theme.touch
        height: width
        radius: width / 2
        color: Theme.faded(Theme.page, 0.6)
        border.color: Theme.faded(face.tint, 0.4)
        border.width: Theme.line
    }
    PlainLabel {
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        text: root.title
        size: Theme.remarkSize
        bold: true
        centered: true
    }
    MouseArea {
        id: piece

        function place(mouse) {
            return mapToItem(Stage.designArea, mouse.x, mouse.y)
        }

        objectName: "token " + root.title
        x: (root.width - width) / 2
        y: (root.height - height) / 2
        width: Theme.touch
        height: width
        preventStealing: true
        cursorShape: pressed ? Qt.ClosedHandCursor : Qt.OpenHandCursor
        onPressed: mouse => token.PointerDown(place(mouse))
        onPositionChanged: mouse => token.PointerMoved(place(mouse))
        onReleased: mouse => token.PointerUp(place(mouse))
        onCanceled: token.Withdraw()

        TokenFace {
            id: face

            property real lift: token.canMove ? 1.15 : token.placed ? 0.68 : 1

            emblem: root.emblem
            tone: root.tone
            scale: lift * entrance.progress

            Behavior on lift { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }
        }
    }
}
