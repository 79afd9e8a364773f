import QtQuick
import Dravelin.Table
import Dravelin.Ui

// A member's title on a pill of its own colour, smaller if it is long. The card fills and shows it.
Rectangle {
    id: root

    readonly property alias label: title
    property real room: TableMetrics.seat - 2 * Theme.line

    width: Math.min(room, title.implicitWidth + Theme.gap + 1)
    height: Theme.remarkSize + Theme.step
    visible: false
    radius: Theme.step

    PlainLabel {
        id: title
        anchors.centerIn: parent
        width: (root.width - 2 * Theme.step) / scale
        size: Theme.remarkSize
        // In place of a smaller size, since each is a font to load.
        scale: Math.max(TableMetrics.tagSize / size, Math.min(1, (root.room - 2 * Theme.step) / implicitWidth))
        bold: true
        centered: true
        color: TableMetrics.inkOn(root.color)
    }
}
