import QtQuick
import Dravelin.Table
import Dravelin.Ui

// A member's title on a pill of its own colour. The card fills and shows it.
Rectangle {
    id: root

    readonly property alias label: title

    width: Math.min(TableMetrics.chair, title.implicitWidth + Theme.gap + 1)
    height: TableMetrics.tagSize + Theme.step
    visible: false
    radius: Theme.step

    PlainLabel {
        id: title
        anchors { fill: parent; leftMargin: Theme.step; rightMargin: Theme.step }
        size: TableMetrics.tagSize
        bold: true
        centered: true
        color: TableMetrics.inkOn(root.color)
    }
}
