import QtQuick
import Dravelin.Ui

// One action in a grid of three columns: an icon over its name. `lit` marks a switch that is on.
ButtonBase {
    id: root

    property bool lit: false

    width: Math.floor((parent.width - 2 * Theme.step) / 3)
    height: Theme.touch + Theme.step
    horizontalPadding: Theme.step
    ink: lit ? Theme.accentText : Theme.text

    background: Rectangle {
        radius: Theme.radius
        color: root.lit ? Theme.accent : root.down ? Theme.outline : Theme.raised
    }
    contentItem: Column {
        topPadding: 1.5 * Theme.step

        Icon { anchors.horizontalCenter: parent.horizontalCenter; name: root.iconName; color: root.lit ? root.ink : root.tint }
        PlainLabel { width: parent.width; text: root.text; size: Theme.remarkSize; centered: true; color: root.ink }
    }
}
