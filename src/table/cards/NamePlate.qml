import QtQuick
import Dravelin.Table
import Dravelin.Ui

// A player's name on a dark pill. However long it is and whatever markup it holds, it stays inside and in one size.
Rectangle {
    id: root

    property string text
    property real maximumWidth: TableMetrics.seat - Theme.line * 2
    property alias ink: label.color

    width: Math.min(maximumWidth, Math.max(TableMetrics.avatar, label.implicitWidth + Theme.gap + 1))
    height: TableMetrics.plate
    radius: 1.5 * Theme.step
    color: Theme.page
    border.color: Theme.outline
    border.width: Theme.line - 1
    clip: true

    RichLabel {
        id: label
        anchors { fill: parent; leftMargin: Theme.step; rightMargin: Theme.step; bottomMargin: Theme.line }
        source: root.text.replace(/\s+/g, " ")
        size: Theme.remarkSize
        oneSize: true
        bold: true
        centered: true
    }
    PlainLabel { anchors.centerIn: label; visible: label.text.trim() === ""; text: "بی‌نام"; size: label.size; quiet: true }
}
