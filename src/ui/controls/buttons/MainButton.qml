import QtQuick
import Dravelin.Ui

// The one main action of a screen. It is `quiet` while something else is that.
ButtonBase {
    id: root

    property bool quiet: false

    tint: quiet ? Theme.raised : Theme.accent
    ink: quiet ? Theme.text : Theme.accentText

    background: Rectangle {
        radius: Theme.radius
        color: Qt.darker(root.tint, 1.45)

        Rectangle {
            width: parent.width
            height: parent.height - (root.down || root.quiet ? 0 : 2 * Theme.line)
            radius: parent.radius
            border { color: Theme.outline; width: root.quiet ? Theme.line : 0 }
            color: root.down || root.busy ? Qt.darker(root.tint, 1.15) : root.hovered ? Qt.lighter(root.tint, 1.08) : root.tint
        }
    }
}
