import QtQuick
import Dravelin.Ui

ButtonBase {
    id: root

    checkable: true
    tint: Theme.accent
    ink: checked ? Theme.accentText : Theme.text
    size: Theme.textSize
    topInset: 1.5 * Theme.step
    bottomInset: topInset

    background: Rectangle {
        radius: height / 2
        color: root.checked ? root.tint : root.down ? Theme.outline : Theme.raised

        Behavior on color { ColorAnimation { duration: Theme.quick } }
    }
}
