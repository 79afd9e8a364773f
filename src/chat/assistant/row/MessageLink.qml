import QtQuick
import Dravelin.Chat
import Dravelin.Ui

Column {
    id: root

    required property UlmarChatMessageItem message
    required property UlmarChatTheme theme

    ChatChip {
        objectName: "link"
        anchors.left: parent.left
        theme: root.theme
        text: "باز کردن پیوند"
        onClicked: root.message.OpenLink()
    }
    // Where it leads, so that the player knows before the tap.
    Paragraph {
        width: parent.width
        text: root.message.link
        size: Theme.remarkSize
        color: root.theme.messageMuted
        maximumLineCount: 3
        elide: Text.ElideRight
    }
}
