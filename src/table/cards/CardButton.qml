import QtQuick
import Dravelin.Table
import Dravelin.Ui

// A marker that can be tapped, on more than its drawn size.
CardMarker {
    id: root

    signal clicked

    opacity: area.pressed ? 0.7 : 1

    MouseArea {
        id: area
        anchors.centerIn: parent
        width: Theme.touch
        height: Theme.touch
        onClicked: root.clicked()
    }
}
