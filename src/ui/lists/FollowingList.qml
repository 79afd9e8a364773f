import QtQuick
import Dravelin.Ui

// A list that grows at its end. What is new pulls the view along, unless the player has scrolled back. It makes no
// element for a row out of sight, and none at all while it is hidden.
ScrollList {
    id: root

    property Component rowTemplate
    property VirtualRows rows: VirtualRows {}
    property bool following: true
    // For a list that is as high as its rows, up to here. A binding would loop: the higher the list, the more rows it
    // knows the height of, and the better its guess at the others.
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
    // Once for all the rows that arrive in one frame.
    onCountChanged: Qt.callLater(follow)
    onContentHeightChanged: {
        Qt.callLater(fit)
        Qt.callLater(follow)
    }
    onMostHeightChanged: Qt.callLater(fit)
    onHeightChanged: Qt.callLater(follow)
    onMovementStarted: following = false
    onMovementEnded: following = atYEnd

    MoreBelow { view: root }
}
