import QtQuick
import Dravelin.Ui

// A small pill with an icon and, if there is one, a number.
Rectangle {
    property alias text: label.text
    property alias iconName: icon.name
    property alias tint: icon.color

    width: row.width + Theme.gap
    height: Theme.iconSize
    radius: height / 2
    color: Theme.faded(Theme.page, 0.8)

    Row {
        id: row
        anchors.centerIn: parent
        spacing: Theme.step / 2

        Icon { id: icon; anchors.verticalCenter: parent.verticalCenter; size: Theme.textSize; color: Theme.quietText }
        PlainLabel { id: label; anchors.verticalCenter: parent.verticalCenter; size: Theme.remarkSize; bold: true }
    }
}
