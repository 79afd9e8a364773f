import QtQuick
import Dravelin.Game
import Dravelin.Ui

// How many players of a side.
Item {
    id: root

    property alias caption: label.text
    property color tint: Theme.text
    readonly property alias count: number

    width: parent.width
    height: 6 * Theme.step

    PlainLabel { id: label; anchors { fill: parent; rightMargin: number.width } color: root.tint; bold: true }
    NumberDisc { id: number; anchors.right: parent.right; tint: root.tint }
}
