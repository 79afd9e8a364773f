import QtQuick
import Dravelin.Ui

// A panel to read, whose rows scroll.
ModalDialog {
    id: root

    default property alias content: pane.content
    readonly property alias pane: pane
    readonly property alias rows: pane.rows

    closeText: "بستن"

    ScrollPane {
        id: pane
        width: parent.width
        height: Math.min(contentHeight, 0.7 * root.height)
        spacing: Theme.step
    }
}
