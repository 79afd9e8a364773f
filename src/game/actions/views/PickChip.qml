import QtQuick
import Dravelin.Ui

// One of several choices. A click only tells; whoever holds the choice binds `picked`.
ButtonBase {
    id: root

    property bool picked: false

    implicitHeight: Theme.touch
    ink: picked ? Theme.accentText : Theme.text
    size: Theme.textSize
    topInset: Theme.step
    bottomInset: topInset

    background: Rectangle {
        radius: Theme.radius
        color: root.picked ? Theme.accent : root.down ? Theme.outline : Theme.raised

        Behavior on color { ColorAnimation { duration: Theme.quick } }
    }
}
