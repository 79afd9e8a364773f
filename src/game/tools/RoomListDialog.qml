import QtQuick
import Dravelin.Ui

// A dialog around a list that the room is asked for. An answer that does not come turns into a way to ask again.
ModalDialog {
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

    buttons: QuietButton { text: "بستن"; onClicked: root.dismiss() }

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
