import QtQuick
import Dravelin.Ui

// A side way, drawn as text alone.
ButtonBase {
    id: root

    tint: Theme.accent
    size: Theme.textSize
    horizontalPadding: Theme.gap

    background: Rectangle {
        radius: Theme.radius
        color: Theme.faded(root.tint, root.down ? 0.16 : root.hovered ? 0.06 : 0)
    }
}
