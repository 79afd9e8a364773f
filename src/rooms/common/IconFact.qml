import QtQuick
import Dravelin.Ui

// A number or a short word after its icon.
Row {
    property alias text: label.text
    property alias iconName: icon.name
    property alias iconSize: icon.size
    property alias tint: icon.color
    property alias size: label.size

    spacing: Theme.step / 2

    Icon { id: icon; anchors.verticalCenter: parent.verticalCenter; size: 1.25 * label.size; color: Theme.quietText }
    PlainLabel { id: label; anchors.verticalCenter: parent.verticalCenter; size: Theme.remarkSize; bold: true }
}
