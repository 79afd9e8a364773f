import QtQuick
import Dravelin.Table
import Dravelin.Ui

// A player's name on a dark pill. However long it is and whatever markup it holds, it stays inside and in one size. A card
// has three and mostly shows one, so the letters are made when they are first seen.
Rectangle {
    id: root

    property string text
    property real maximumWidth: TableMetrics.seat - Theme.line * 2
    property color ink: Theme.text

    width: Math.min(maximumWidth, Math.max(TableMetrics.avatar, letters.implicitWidth + Theme.gap + 1))
    height: TableMetrics.plate
    radius: 1.5 * Theme.step
    color: Theme.page
    border.color: Theme.outline
    border.width: Theme.line - 1
    clip: true

    Loader {
        id: letters
        anchors { fill: parent; leftMargin: Theme.step; rightMargin: Theme.step; bottomMargin: Theme.line }
        active: visible || item
        sourceComponent: RichLabel {
            id: label
            source: root.text.replace(/\s+/g, " ")
            size: Theme.remarkSize
            bold: true
            centered: true
            color: root.ink

            PlainLabel { anchors.centerIn: parent; visible: label.text.trim() === ""; text: "بی‌نام"; size: label.size; quiet: true }
        }
    }
}
