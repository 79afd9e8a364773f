import QtQuick
import Dravelin.Ui

// Rounds the picture it fills by painting over its corners in the colour of what lies behind.
Item {
    property color ground: Theme.panel

    anchors.fill: parent
    clip: true

    Rectangle {
        anchors { fill: parent; margins: -border.width }
        radius: Theme.radius + border.width
        color: "transparent"
        border.width: Theme.step
        border.color: parent.ground
    }
}
