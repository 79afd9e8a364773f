import QtQuick
import Dravelin.Ui

// A caption over its options. They share lines of `perLine`, and stand one below the other without it.
Column {
    id: root

    default property alias options: grid.data
    property alias caption: label.text
    property int perLine: 1

    width: parent?.width ?? 0
    spacing: Theme.step

    PlainLabel { id: label; width: parent.width; visible: text !== ""; quiet: true; wrapMode: Text.Wrap; maximumLineCount: 4 }
    Grid {
        id: grid

        function share() {
            for (let i = 0; i < visibleChildren.length; ++i)
                visibleChildren[i].width = (width - (columns - 1) * spacing) / columns
        }

        width: parent.width
        columns: root.perLine
        spacing: Theme.step
        verticalItemAlignment: Grid.AlignVCenter
        onWidthChanged: share()
        onColumnsChanged: share()
        onVisibleChildrenChanged: share()
    }
}
