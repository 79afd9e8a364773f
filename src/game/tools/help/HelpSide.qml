import QtQuick
import Dravelin.Ui

// The roles of one side under its name; nothing for a side that the scenario lacks.
Column {
    id: root

    property alias title: heading.text
    property color tint
    readonly property alias cards: grid

    width: parent.width
    visible: grid.children.length > 0
    spacing: Theme.step

    Item {
        width: parent.width
        height: heading.height

        Heading { id: heading; anchors.left: parent.left; color: root.tint }
        Rectangle {
            anchors { left: heading.right; right: parent.right; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
            height: Theme.line
            color: Theme.faded(root.tint, 0.3)
        }
    }
    Grid { id: grid; width: parent.width; columns: 4; spacing: Theme.gap }
}
