import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// Tells the place in a scroll view while it moves.
T.ScrollIndicator {
    id: root

    implicitWidth: Theme.step
    padding: Theme.line - 1
    minimumSize: 0.05

    contentItem: Rectangle {
        radius: width / 2
        color: Theme.quietText
        opacity: root.active && root.size < 1 ? 0.6 : 0

        Behavior on opacity { NumberAnimation { duration: Theme.calm } }
    }
}
