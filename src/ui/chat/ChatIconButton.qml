import QtQuick
import Dravelin.Ui

// One of the chat windows' own icons on a disc.
ButtonShell {
    id: root

    required property UlmarChatTheme theme
    property int kind: UlmarChatIcon.Close
    property color ground: theme.headerButton

    tint: theme.headerText
    focusInk: theme.text
    iconSize: 4 * Theme.step
    Accessible.name: SpokenIconNames.chatTexts[kind]

    contentItem: Item {
        UlmarChatIcon {
            anchors.centerIn: parent
            width: root.iconSize
            height: root.iconSize
            kind: root.kind
            color: root.ink
        }
    }
    background: Item {
        Rectangle {
            anchors.centerIn: parent
            width: 8 * Theme.step
            height: width
            radius: width / 2
            color: root.down || root.hovered ? Qt.darker(root.ground, 1.1) : root.ground
        }
    }
}
