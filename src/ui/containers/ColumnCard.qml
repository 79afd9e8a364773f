import QtQuick
import Dravelin.Ui

// A card as high as the column of its children.
Card {
    id: root

    default property alias content: column.data
    property alias spacing: column.spacing
    property real padding: 3 * Theme.step

    width: parent ? parent.width : 0
    implicitHeight: column.height + 2 * padding

    Column {
        id: column
        x: root.padding
        y: root.padding
        width: root.width - 2 * root.padding
        spacing: Theme.gap
    }
}
