import QtQuick
import Dravelin.Ui

// A groove that fills from the reading edge.
Rectangle {
    property real share: 0
    property alias tint: fill.color

    radius: height / 2
    color: Theme.outline

    Rectangle {
        id: fill
        anchors.left: parent.left
        width: parent.share > 0 ? Math.max(height, parent.share * parent.width) : 0
        height: parent.height
        radius: parent.radius
    }
}
