import QtQuick
import Dravelin.Ui

// Stays at its end while its rows and its own height change, unless the player has scrolled away from there.
ScrollArea {
    property bool followsEnd: true

    function follow() {
        followsEnd = true
        showEnd()
    }
    function showEnd() {
        if (followsEnd)
            contentY = Math.max(0, contentHeight - height)
    }

    onContentHeightChanged: showEnd()
    onHeightChanged: showEnd()
    onContentYChanged: if (moving || atYEnd) followsEnd = atYEnd
}
