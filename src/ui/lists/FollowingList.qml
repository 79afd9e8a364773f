import QtQuick
import Dravelin.Ui

// A list that grows at its end. What is new pulls the view along, unless the player has scrolled back. It makes no
// element for a row out of sight, and none at all while it is hidden.
ScrollList {
    id: root

    property Component rowTemplate
    property VirtualRows rows: VirtualRows {}
    property bool following: true
    // Above 0, the list is as high as its rows, but no higher than this. That cannot be a binding: a ListView guesses
    // at the rows that it does not show, so its contentHeight changes with its height.
    property real mostHeight: 0

    function fit() {
        if (mostHeight > 0)
            height = Math.min(contentHeight, mostHeight)
    }
    // A row that is higher than the view shows its beginning.
    function follow() {
        if (following)
            positionViewAtIndex(count - 1, ListView.Contain)
    }

    currentIndex: -1
    reuseItems: true
    model: visible ? rows : null
    delegate: VirtualRow { width: root.width; rows: root.rows; sourceComponent: root.rowTemplate }
    onContentHeightChanged: {
        Qt.callLater(fit)
        Qt.callLater(follow)
    }
    onMostHeightChanged: Qt.callLater(fit)
    onHeightChanged: Qt.callLater(follow)
    onMovementStarted: following = false
    onMovementEnded: following = atYEnd

    Connections {
        target: root.rows

        // Once for all the rows that arrive in one frame. A full list loses as many, and may have the same height.
        function onRowsInserted() { Qt.callLater(root.follow) }
    }
    MoreBelow { view: root }
}
