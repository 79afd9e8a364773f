import QtQuick
import Dravelin.Ui

// Takes a scroll view to its beginning or end where a fast wheel has stopped just short of it. It would not count as
// there, and Qt would take the next notch for a movement that never ends.
Connections {
    required property Flickable view
    // Whoever has only scrolled a little away from there stays where they are.
    property bool comesFromAfar: false

    function distance(): real {
        const toBeginning = view.originY - view.topMargin - view.contentY
        const toEnd = view.originY + view.contentHeight + view.bottomMargin - view.height - view.contentY
        return Math.abs(toBeginning) < Math.abs(toEnd) ? toBeginning : toEnd
    }
    function isClose(): bool { return Math.abs(distance()) < Theme.step / 2 }

    target: view

    function onContentYChanged() { comesFromAfar = comesFromAfar || !isClose() }
    // This comes before the movement is said to have ended.
    function onMovingVerticallyChanged() {
        if (view.movingVertically)
            comesFromAfar = !isClose()
        else if (comesFromAfar && isClose())
            view.contentY += distance()
    }
}
