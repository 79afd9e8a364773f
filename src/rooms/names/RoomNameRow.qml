import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

Card {
    id: root

    readonly property color tint: entry.state === 1 ? Theme.success : entry.state === -1 ? Theme.danger : Theme.accent

    width: parent ? parent.width : 0
    height: Theme.touch + 2 * Theme.gap

    RoonNameItem { id: entry; txtName: name; txtState: review }
    IconBadge {
        id: badge
        anchors { left: parent.left; leftMargin: 3 * Theme.step; verticalCenter: parent.verticalCenter }
        name: entry.state === 1 ? "check" : entry.state === -1 ? "close" : "hourglass_empty"
        color: root.tint
    }
    Column {
        anchors { left: badge.right; right: edit.left; margins: Theme.gap; verticalCenter: parent.verticalCenter }

        RichLabel { id: name; width: parent.width; height: 6 * Theme.step; clip: true; size: Theme.headingSize; bold: true }
        PlainLabel { id: review; width: parent.width; size: Theme.remarkSize; color: root.tint }
    }
    IconButton {
        id: edit
        objectName: "editName"
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        iconName: "edit"
        iconSize: Theme.margin
        filled: true
        onClicked: entry.Edit()
    }
}
