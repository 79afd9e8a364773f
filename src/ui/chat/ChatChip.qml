import QtQuick
import Dravelin.Ui

// A caption on a pill, in a chat window's colours.
ButtonBase {
    id: root

    required property UlmarChatTheme theme

    implicitWidth: Math.max(Theme.touch, implicitContentWidth + 2 * horizontalPadding)
    tint: theme.chipText
    focusInk: theme.text
    size: Theme.remarkSize
    horizontalPadding: 22

    background: Item {
        Rectangle {
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width
            height: 7 * Theme.step
            radius: height / 2
            color: root.down || root.hovered ? Qt.darker(root.theme.chip, 1.1) : root.theme.chip
        }
    }
}
