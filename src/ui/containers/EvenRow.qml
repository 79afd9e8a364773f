import QtQuick
import Dravelin.Ui

// A row that shares its width evenly among its visible children.
Row {
    function share() {
        const count = visibleChildren.length
        for (let i = 0; i < count; ++i)
            visibleChildren[i].width = (width - (count - 1) * spacing) / count
    }

    spacing: Theme.gap
    onWidthChanged: share()
    onVisibleChildrenChanged: share()
    Component.onCompleted: share()
}
