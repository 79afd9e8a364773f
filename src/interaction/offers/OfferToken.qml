import QtQuick
import Dravelin.Engine
import Dravelin.Interaction
import Dravelin.Ui

// An offer's place in a tray, with the disc that the player taps, or drags from there.
Item {
    id: root

    // Where the disc lies while it is away from its tray, which may clip and scroll.
    required property Item table
    // Whether it is dragged onto a card.
    readonly property alias isDropped: token.isDropped

    width: 15 * Theme.step
    height: Theme.touch + 2 * Theme.margin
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
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
        text: token.title
        size: Theme.remarkSize
        bold: true
        centered: true
    }
    MouseArea {
        id: place

        property point start
        property point pointer
        property point home

        function follow(mouse) {
            pointer = mapToItem(root.table, mouse.x, mouse.y)
            const distance = Math.hypot(mouse.x - start.x, mouse.y - start.y)
            // A tray that scrolls takes a stroke along itself before that.
            const leavesTray = Math.abs(mouse.y - start.y) > Theme.step
            if (!token.dragging && (leavesTray || distance > Theme.margin)) {
                home = mapToItem(root.table, width / 2, height / 2)
                token.BeginDrag()
            }
        }

        objectName: "offer " + token.title
        anchors.centerIn: parent
        width: Theme.touch
        height: width
        preventStealing: token.dragging
        cursorShape: token.dragging ? Qt.ClosedHandCursor : token.isDropped ? Qt.OpenHandCursor : Qt.PointingHandCursor
        onPressed: mouse => start = Qt.point(mouse.x, mouse.y)
        onPositionChanged: mouse => follow(mouse)
        onReleased: mouse => token.Drop(mapToItem(Stage.designArea, mouse.x, mouse.y))
        onCanceled: token.EndDrag()
        onClicked: token.Tap()

        RecordedImage {
            id: disc

            // From its tray to the pointer.
            property real way: token.dragging ? 1 : 0

            parent: way > 0 ? root.table : place
            x: way > 0 ? place.home.x + way * (place.pointer.x - place.home.x) - width / 2 : 0
            y: way > 0 ? place.home.y + way * (place.pointer.y - place.home.y) - height / 2 : 0
            width: Theme.touch
            height: width
            layers: token.layers.length > 0 ? token.layers : [0]
            scale: (place.pressed ? 0.94 : 1) * (1 + 0.15 * way) * entrance.progress

            Behavior on way { NumberAnimation { duration: Theme.quick; easing.type: Theme.easing } }
        }
    }
}
