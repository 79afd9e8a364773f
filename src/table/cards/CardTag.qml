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

    FittedLabel {
        id: title
        anchors { fill: parent; leftMargin: Theme.step; rightMargin: Theme.step }
        size: Theme.remarkSize
        leastSize: TableMetrics.tagSize
        bold: true
        centered: true
        color: TableMetrics.inkOn(root.color)
    }
}
