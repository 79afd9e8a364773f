import QtQuick
import Dravelin.Ui

// A dialog around a list that the room is asked for. An answer that does not come turns into a way to ask again.
PopupDialog {
    id: root

    property alias emptyText: faces.emptyText
    readonly property alias rows: pane.rows

    signal retry

    function awaitAnswer() {
        faces.error = ""
        patience.restart()
    }

    function stopWaiting() {
        faces.error = ""
        patience.stop()
    }

    closeText: "بستن"

    Timer { id: patience; interval: 10000; onTriggered: faces.error = "پاسخی از اتاق نرسید." }
    ListFaces {
        id: faces
        width: parent.width
        height: 6 * Theme.touch
        count: pane.count
        loading: patience.running
        onRetry: root.retry()

        ScrollPane { id: pane; anchors.fill: parent; spacing: Theme.step }
    }
}
