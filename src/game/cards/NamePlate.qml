import QtQuick
import Dravelin.Game
import Dravelin.Ui

// A player's name on a dark pill. However long it is and whatever markup it holds, it stays inside.
Rectangle {
    id: root

    property string text
    property real maximumWidth: TableMetrics.seat - Theme.line * 2
    property alias ink: label.color

    width: Math.min(maximumWidth, Math.max(TableMetrics.avatar, label.implicitWidth + Theme.gap + 1))
    height: TableMetrics.plate
    radius: height / 2
    color: Theme.faded(Theme.page, 0.88)
    border.color: Theme.outline
    border.width: Theme.line - 1

    Item {
        anchors { fill: parent; leftMargin: Theme.step; rightMargin: Theme.step }
        clip: label.contentHeight > 1.2 * height || label.contentWidth > width

        RichLabel {
            id: label
            anchors.fill: parent
            source: root.text.trim() || "بی‌نام"
            size: Theme.remarkSize
            bold: true
            centered: true
        }
    }
}
