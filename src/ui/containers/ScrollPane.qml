import QtQuick
import Dravelin.Ui

ScrollArea {
    id: root

    default property alias content: column.data
    property alias spacing: column.spacing
    readonly property alias rows: column
    readonly property int count: column.children.length

    contentHeight: column.height

    Column {
        id: column
        width: root.width
        spacing: Theme.gap
    }
}
