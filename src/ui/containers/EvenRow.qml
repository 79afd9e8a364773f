import QtQuick
import Dravelin.Ui

// A row that shares its width evenly among its visible children.
Row {
    function share() {
        const count = visibleChildren.length
        for (let i = 0; i < count; ++i)
            visibleChildren[i].width = (width - (count - 1) * spacing) / count
    }

    // By itself it would not notice that the last ones were hidden while its page was closed.
    height: visibleChildren.length > 0 ? implicitHeight : 0
    spacing: Theme.gap
    onWidthChanged: share()
    onVisibleChildrenChanged: share()
    Component.onCompleted: share()
}
