import QtQuick
import Dravelin.Ui

// A panel's ActionTiles. It takes up no room without any that is shown.
Grid {
    width: parent.width
    // By itself it would not notice that the last ones were hidden while the panel was closed.
    height: visibleChildren.length > 0 ? implicitHeight : 0
    columns: 3
    spacing: Theme.step
}
