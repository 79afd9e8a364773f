import QtQuick
import Dravelin.Engine
import Dravelin.Rooms
import Dravelin.Table
import Dravelin.Ui

// The room's chat, on a sheet over the lower part of the table.
Item {
    id: root

    readonly property alias chat: chat

    anchors.fill: parent
    visible: false
    onVisibleChanged: if (visible) {
        pane.following = true
        pane.follow()
        input.forceActiveFocus()
    }

    RoomChat { id: chat; rows: pane.rows; txtMessage: input }
    Entrance { id: entrance }
    BackHandler { onBack: root.visible = false }
    Rectangle { anchors.fill: parent; color: Theme.scrim; opacity: entrance.progress / 2 }
    InputBlocker { onClicked: root.visible = false }

    Card {
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.gap }
        anchors.bottomMargin: Stage.keyboardHeight + Theme.gap - (1 - entrance.progress) * Theme.margin
        height: Math.min(0.55 * root.height, root.height - Stage.keyboardHeight - Theme.margin)
        radius: 2 * Theme.radius
        border.color: Theme.outline
        opacity: entrance.progress

        InputBlocker {}
        Heading { anchors { left: parent.left; leftMargin: Theme.margin; verticalCenter: close.verticalCenter } text: "گفتگوی اتاق" }
        IconButton {
            id: close
            anchors { right: parent.right; top: parent.top; margins: Theme.step }
            iconName: "close"
            onClicked: root.visible = false
        }
        ListFaces {
            anchors { left: parent.left; right: parent.right; top: close.bottom; bottom: input.top; margins: Theme.gap; topMargin: 0 }
            count: chat.lineCount
            emptyIcon: "forum"
            emptyText: "اولین پیام را شما بنویسید."

            FollowingList { id: pane; anchors.fill: parent; spacing: Theme.step; rowTemplate: ChatRow {} }
        }
        InputField {
            id: input
            objectName: "chatInput"
            anchors { left: parent.left; right: send.left; bottom: parent.bottom; margins: Theme.gap; rightMargin: 0 }
            placeholderText: "پیام شما"
            maximumLength: 200
            onAccepted: chat.Send()
        }
        IconButton {
            id: send
            objectName: "chatSend"
            anchors { right: parent.right; rightMargin: Theme.step; verticalCenter: input.verticalCenter }
            enabled: input.length > 0
            rotation: 180
            iconName: "send"
            tint: Theme.accent
            filled: true
            onClicked: chat.Send()
        }
    }
}
