import QtQuick
import Dravelin.Ui

// Runs `progress` from 0 to 1 each time its parent comes into view.
Item {
    id: root

    property real progress: 1

    onVisibleChanged: visible ? run.restart() : run.complete()
    Component.onCompleted: if (visible) run.start()

    NumberAnimation { id: run; target: root; property: "progress"; from: 0; to: 1; duration: Theme.quick; easing.type: Theme.easing }
}
