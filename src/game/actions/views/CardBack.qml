import QtQuick
import Dravelin.Ui

// The back of a playing card.
Rectangle {
    id: root

    property bool pressed: false

    radius: Theme.radius
    color: pressed ? Theme.outline : Theme.raised
    border.color: Theme.accent
    border.width: Theme.line

    Rectangle {
        anchors { fill: parent; margins: Theme.step }
        radius: Theme.radius - Theme.step
        color: "transparent"
        border.color: Theme.faded(Theme.accent, 0.35)
        border.width: Theme.line
    }
    Rectangle {
        anchors.centerIn: parent
        width: root.width / 2
        height: width
        radius: Theme.step
        rotation: 45
        antialiasing: true
        color: Theme.faded(Theme.accent, 0.16)
    }
    Icon { anchors.centerIn: parent; name: "theater_comedy"; size: Math.round(root.width * 0.36); color: Theme.accent }
}
