import QtQuick
import Dravelin.Ui

// Says that a scroll view goes on below what it shows.
Rectangle {
    id: root

    required property Flickable view

    parent: view
    anchors { right: parent.right; bottom: parent.bottom }
    visible: !view.atYEnd
    width: Theme.margin
    height: width
    radius: width / 2
    color: Theme.raised

    Icon { anchors.centerIn: parent; name: "expand_more"; size: root.width; color: Theme.accent }
}
