import QtQuick
import Dravelin.Ui

// A list that grows at its end. What is new pulls the view along, unless the player has scrolled back. It makes no
// element for a row out of sight, and none at all while it is hidden.
ScrollList {
    id: root

    property Component rowTemplate
    property VirtualRows rows: VirtualRows {}
    property bool following: true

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
    onContentHeightChanged: Qt.callLater(follow)
    onHeightChanged: Qt.callLater(follow)
    onMovementStarted: following = false
    onMovementEnded: following = atYEnd

    MoreBelow { view: root }
}
