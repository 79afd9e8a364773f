import QtQuick
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Interaction
import Dravelin.Ui

// An offer's place in a tray, with the disc that the player taps, or drags from there.
Item {
    readonly property string hint: !token.canAct ? ""
                                 : token.isDropped ? "ابزار را بکشید و روی یک بازیکن رها کنید" : "ابزار را لمس کنید"

    // The room names its offers, at any length.
    width: Math.max(15 * Theme.step, Math.min(title.implicitWidth + Theme.step, 25 * Theme.step))
    height: Theme.touch + 2 * Theme.margin
    z: disc.way > 0 ? 1 : 0
    opacity: token.canAct ? 1 : Theme.disabledOpacity

    GenericAbilityView { id: token }
    Entrance { id: entrance }
    Rectangle {
        anchors.centerIn: parent
        width: Theme.touch
        height: width
        radius: width / 2
        color: Theme.faded(Theme.page, 0.6)
        border.color: Theme.outline
        border.width: Theme.line
    }
    PlainLabel {
        id: title
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        text: token.title
        size: Theme.remarkSize
        bold: true
        centered: true
    }
    MouseArea {
        id: place

        property point pointer

        objectName: "offer " + token.title
        anchors.centerIn: parent
        width: Theme.touch
        height: width
        cursorShape: token.dragging ? Qt.ClosedHandCursor : token.isDropped ? Qt.OpenHandCursor : Qt.PointingHandCursor
        onPressed: mouse => {
            pointer = Qt.point(mouse.x, mouse.y)
            token.BeginDrag()
        }
        onPositionChanged: mouse => pointer = Qt.point(mouse.x, mouse.y)
        onReleased: mouse => token.Drop(mapToItem(Stage.designArea, mouse.x, mouse.y))
        onCanceled: token.EndDrag()
        onClicked: token.Tap()

        RecordedImage {
            id: disc

            // From its place to the pointer.
            property real way: token.dragging ? 1 : 0

            x: way * (place.pointer.x - width / 2)
            y: way * (place.pointer.y - height / 2)
            width: parent.width
            height: width
            layers: token.layers.length > 0 ? token.layers : [0]
            scale: (place.pressed && !token.isDropped ? 0.94 : 1) * (1 + 0.15 * way) * entrance.progress

            Behavior on way { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }
        }
    }
}
