import QtQuick
import Dravelin.Ui

// Rounds the picture it fills by painting over its corners in the colour of what lies behind.
Item {
    property color ground: Theme.panel

    // The clip ends between pixels, where the picture may reach one further.
    anchors { fill: parent; margins: -Theme.line / 2 }
    clip: true

    Rectangle {
        anchors { fill: parent; margins: Theme.line / 2 - border.width }
        radius: Theme.radius + border.width
        color: "transparent"
        border.width: Theme.step
        border.color: parent.ground
    }
}
