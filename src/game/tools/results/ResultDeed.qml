import QtQuick
import Dravelin.Game
import Dravelin.Table
import Dravelin.Ui

// An ability's token, with the number of its uses.
Item {
    id: root

    readonly property bool roomy: height >= 10 * Theme.step

    WorkItem { imgAction: face; txtDetail: count }

    TokenFace {
        id: face

        property string title

        anchors.horizontalCenter: parent.horizontalCenter
        width: root.roomy ? 7 * Theme.step : root.width - Theme.step
        emblem: "star"
        tone: 4
    }
    Rectangle {
        anchors { horizontalCenter: face.right; horizontalCenterOffset: -Theme.step; bottom: face.bottom; bottomMargin: -Theme.step / 2 }
        width: count.width + Theme.step
        height: 2.5 * Theme.step
        radius: height / 2
        color: Theme.page

        PlainLabel { id: count; anchors.centerIn: parent; size: TableMetrics.tagSize; bold: true }
    }
    PlainLabel {
        anchors { horizontalCenter: parent.horizontalCenter; top: face.bottom; topMargin: Theme.line }
        visible: root.roomy
        text: face.title
        size: TableMetrics.tagSize
        quiet: true
    }
}
