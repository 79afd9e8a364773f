import QtQuick
import Dravelin.Ui

// An icon on a disc of its own colour.
Item {
    id: root

    property alias name: icon.name
    property real size: 7 * Theme.step
    property color color: Theme.accent

    implicitWidth: size
    implicitHeight: size

    Rectangle {
        anchors.fill: parent
        radius: width / 2
        color: Theme.faded(root.color, 0.14)
    }
    Icon {
        id: icon
        anchors.centerIn: parent
        size: Math.round(root.size * 0.56)
        color: root.color
    }
}
