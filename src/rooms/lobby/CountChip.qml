import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

// A small pill with an icon and, if there is one, a number.
Rectangle {
    property alias text: fact.text
    property alias iconName: fact.iconName
    property alias tint: fact.tint

    width: fact.width + Theme.gap
    height: Theme.iconSize
    radius: height / 2
    color: Theme.faded(Theme.page, 0.8)

    IconFact { id: fact; anchors.centerIn: parent; iconSize: Theme.textSize }
}
