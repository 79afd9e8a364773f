import QtQuick
import Dravelin.Ui

ButtonBase {
    id: root

    background: Rectangle {
        radius: Theme.radius
        color: root.down ? Theme.outline : root.hovered ? Qt.lighter(Theme.raised, 1.15) : Theme.raised
        border.color: root.checked ? Theme.accent : Theme.outline
        border.width: Theme.line
    }
}
