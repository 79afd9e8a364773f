import QtQuick
import Dravelin.Ui

// The one main action of a screen.
ButtonBase {
    id: root

    tint: Theme.accent
    ink: Theme.accentText

    background: Rectangle {
        radius: Theme.radius
        color: Qt.darker(root.tint, 1.45)

        Rectangle {
            width: parent.width
            height: parent.height - (root.down ? 0 : 2 * Theme.line)
            radius: parent.radius
            color: root.down || root.busy ? Qt.darker(root.tint, 1.15) : root.hovered ? Qt.lighter(root.tint, 1.08) : root.tint
        }
    }
}
