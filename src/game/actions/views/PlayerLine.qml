import QtQuick
import Dravelin.Game
import Dravelin.Ui

// The player whom a panel is about.
Rectangle {
    readonly property alias number: disc
    readonly property alias name: label

    width: parent.width
    height: 8 * Theme.step
    radius: height / 2
    color: Theme.raised

    NumberDisc { id: disc; anchors { left: parent.left; leftMargin: Theme.step; verticalCenter: parent.verticalCenter } }
    RichLabel {
        id: label
        anchors { fill: parent; leftMargin: disc.width + Theme.step + Theme.gap; rightMargin: Theme.gap }
        bold: true
    }
}
