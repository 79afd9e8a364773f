import QtQuick
import Dravelin.Media
import Dravelin.Ui

// A clan's avatar on a disc that its colour frames.
DeliveredPicture {
    id: root

    property color frame

    height: width
    tellsFailures: false

    Rectangle {
        anchors.fill: parent
        z: -1
        radius: width / 2
        color: Theme.faded(Theme.page, 0.7)
        border { width: 2 * Theme.line; color: root.frame.valid ? root.frame : Theme.outline }
    }
}
