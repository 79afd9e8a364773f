import QtQuick
import Dravelin.Ui

// Takes a scroll view to its beginning or end where a fast wheel has stopped just short of it. It would not count as
// there, and Qt would take the next notch for a movement that never ends.
Connections {
    required property Flickable view
    // The outermost places of the movement. Whoever scrolls only a little away from an end stays where they are.
    property real highest
    property real lowest

    target: view

    function onContentYChanged() {
        highest = Math.min(highest, view.contentY)
        lowest = Math.max(lowest, view.contentY)
    }
    // This comes before the movement is said to have ended.
    function onMovingVerticallyChanged() {
        const place = view.contentY
        const beginning = view.originY - view.topMargin
        const end = view.originY + view.contentHeight + view.bottomMargin - view.height
        if (view.movingVertically)
            highest = lowest = place
        else if (place >= highest + 1 && Math.abs(end - place) < Theme.step / 2)
            view.contentY = end
        else if (place <= lowest - 1 && Math.abs(beginning - place) < Theme.step / 2)
            view.contentY = beginning
    }
}
