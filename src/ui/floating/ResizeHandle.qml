import QtQuick
import Dravelin.Ui

// The grip of a floating window; at the bottom right, whatever the reading direction.
Rectangle {
    objectName: "Resize window"
    x: parent.width - width - 4
    y: parent.height - height - 4
    width: 4 * Theme.step
    height: width
    radius: Theme.step
    color: Qt.rgba(0.1, 0.2, 0.3, 0.65)

    UlmarChatIcon {
        objectName: "Grip"
        anchors { fill: parent; margins: 10 }
        kind: UlmarChatIcon.Menu
        rotation: -45
        color: Qt.rgba(0.75, 0.82, 0.9, 0.9)
    }
}
