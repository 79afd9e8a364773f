import QtQuick
import Dravelin.Media
import Dravelin.Rooms
import Dravelin.Ui

// One choice of the room's look: a preview on the room's background, its price, and the arrows that step through it.
Card {
    id: root

    default property alias content: holder.data
    property alias name: caption.text
    readonly property alias background: background
    readonly property alias lock: lock
    readonly property alias price: price

    signal next
    signal previous

    height: background.height + Theme.touch + Theme.step

    RoomBackgroundPicture {
        id: background
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.step }
        height: 28 * Theme.step

        Item { id: holder; anchors.fill: parent }
        BackgroundLock { id: lock; objectName: "CreationBackgroundLock" }
        RoundedCorners {}
        CurrencyChip { id: price; anchors { right: parent.right; top: parent.top; margins: Theme.step } }
    }
    IconButton {
        id: back
        objectName: root.objectName + "Previous"
        anchors { left: parent.left; bottom: parent.bottom }
        iconName: "chevron_right"
        autoRepeat: true
        onClicked: root.previous()
    }
    PlainLabel {
        id: caption
        anchors { left: back.right; right: forward.left; verticalCenter: back.verticalCenter }
        size: Theme.remarkSize
        bold: true
        centered: true
    }
    IconButton {
        id: forward
        objectName: root.objectName + "Next"
        anchors { right: parent.right; bottom: parent.bottom }
        iconName: "chevron_left"
        autoRepeat: true
        onClicked: root.next()
    }
}
