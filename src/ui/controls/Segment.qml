import QtQuick
import Dravelin.Ui

// One choice of a TogglePair or a TabStrip.
ButtonBase {
    id: root

    property bool chosen: checked

    tint: Theme.accent
    ink: chosen ? Theme.accentText : Theme.quietText
    size: Theme.textSize
    edge: 2 * Theme.step
    horizontalPadding: edge

    background: Item {
        Rectangle {
            anchors.fill: parent
            anchors.margins: Theme.step
            radius: Theme.radius - Theme.step / 2
            color: root.chosen ? root.tint : root.down ? Theme.raised : Theme.faded(Theme.raised, 0)

            Behavior on color { ColorAnimation { duration: Theme.quick } }
        }
    }
}
