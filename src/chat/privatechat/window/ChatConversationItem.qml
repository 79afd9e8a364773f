import QtQuick
import Dravelin.Chat
import Dravelin.Ui

// A conversation in the list: its peer's initial, name and last activity.
SocialRowButton {
    id: root

    required property UlmarChatTheme theme

    signal chosen(string conversation)
    signal profileChosen(var peer)

    objectName: "conversation" + row.peer
    subject: row.conversation
    onClicked: chosen(row.conversation)

    ChatConversationRow { id: row }

    background: Rectangle {
        color: row.isSelected || root.down ? root.theme.chip : root.theme.surface

        Rectangle { anchors.left: parent.left; width: 2 * Theme.line; height: parent.height; visible: row.isSelected; color: root.theme.accent }
    }

    PlainButton {
        id: disc
        objectName: "peer" + row.peer
        anchors { left: parent.left; leftMargin: Theme.step; verticalCenter: parent.verticalCenter }
        width: Theme.touch
        height: width
        onClicked: root.profileChosen(row.peer)

        RowPress { button: disc; subject: row.conversation }

        background: Item {
            Rectangle {
                anchors.centerIn: parent
                width: parent.width - Theme.gap
                height: width
                radius: width / 2
                color: root.theme.accent

                PlainLabel { anchors.centerIn: parent; text: row.initial; size: Theme.headingSize; bold: true; color: root.theme.onAccent }
            }
        }
    }
    Column {
        anchors { left: disc.right; right: mark.left; leftMargin: Theme.step; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }

        RichLabel { width: parent.width; source: row.name; color: root.theme.text }
        PlainLabel { width: parent.width; text: row.detail; size: Theme.remarkSize; color: row.isUnread ? root.theme.accent : root.theme.muted }
    }
    Column {
        id: mark
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        spacing: Theme.step

        PlainLabel { text: row.time; size: Theme.remarkSize; color: root.theme.muted }
        Rectangle {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 2 * Theme.step
            height: width
            radius: width / 2
            color: root.theme.accent
            opacity: row.isUnread ? 1 : 0
        }
    }
    Rectangle { anchors.bottom: parent.bottom; width: parent.width; height: Theme.line; color: root.theme.chip }
}
