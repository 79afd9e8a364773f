import QtQuick
import Dravelin.Ui

// Marks the control that Tab has reached.
Rectangle {
    anchors.fill: parent
    anchors.margins: -2 * Theme.line
    radius: Theme.radius + 2 * Theme.line
    color: "transparent"
    border.color: Theme.text
    border.width: Theme.line
}
