import QtQuick
import Dravelin.Ui

// Takes a scroll view to its beginning or end where a fast wheel has stopped just short of it. It would not count as
// there, and Qt would take the next notch for a movement that never ends.
QtObject {
    id: root

    required property Flickable view
    // The outermost places of the movement. Whoever scrolls only a little away from an end stays where they are.
    property real highest
    property real lowest
    // As the root, its functions would take their names from whichever file uses this one.
    readonly property Connections moves: Connections {
        target: root.view

        function onContentYChanged() {
            root.highest = Math.min(root.highest, root.view.contentY)
            root.lowest = Math.max(root.lowest, root.view.contentY)
        }
        // This comes before the movement is said to have ended.
        function onMovingVerticallyChanged() {
            const view = root.view
            const place = view.contentY
            const beginning = view.originY - view.topMargin
            const end = view.originY + view.contentHeight + view.bottomMargin - view.height
            if (view.movingVertically)
                root.highest = root.lowest = place
            else if (place >= root.highest + 1 && Math.abs(end - place) < Theme.step / 2)
                view.contentY = end
            else if (place <= root.lowest - 1 && Math.abs(beginning - place) < Theme.step / 2)
                view.contentY = beginning
        }
    }
}
