import QtQuick
import Dravelin.Ui

ScrollArea {
    id: root

    default property alias content: column.data
    property alias spacing: column.spacing
    readonly property alias rows: column
    readonly property int count: column.children.length

    // Brings a control that Tab has reached into view, if it is one of ours.
    function follow(control: Item) {
        let item = control
        while (item && item !== column)
            item = item.parent
        if (!item)
            return
        const top = control.mapToItem(column, 0, 0).y
        contentY = Math.min(top, Math.max(contentY, top + control.height - height))
    }

    contentHeight: column.height
    Window.onActiveFocusItemChanged: follow(Window.activeFocusItem)

    Column {
        id: column
        width: root.width
        spacing: Theme.gap
    }
}
