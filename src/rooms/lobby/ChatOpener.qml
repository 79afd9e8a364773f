import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

// Opens the room's chat. It counts the unread lines and, when there is room, shows the newest.
QuietButton {
    id: root

    required property RoomChat chat

    objectName: "openChat"
    implicitWidth: Theme.touch

    contentItem: Item {
        Icon { id: icon; anchors { left: parent.left; verticalCenter: parent.verticalCenter } name: "forum" }
        PlainLabel {
            anchors { left: icon.right; right: parent.right; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
            visible: width > 0
            text: root.chat.lastLine || "گفتگو"
            quiet: root.chat.unread === 0
        }
        Rectangle {
            anchors { horizontalCenter: icon.left; verticalCenter: icon.top }
            width: Math.max(height, count.width + Theme.step)
            height: Theme.headingSize
            visible: root.chat.unread > 0
            radius: height / 2
            color: Theme.danger

            PlainLabel {
                id: count
                anchors.centerIn: parent
                text: Math.min(99, root.chat.unread)
                size: Theme.remarkSize
                bold: true
                color: Theme.accentText
            }
        }
    }
}
