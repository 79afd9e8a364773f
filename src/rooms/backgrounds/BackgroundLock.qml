import QtQuick
import Dravelin.Ui

// Lies over a background that is sold and has not been bought.
Rectangle {
    anchors.fill: parent
    visible: false
    color: Theme.faded(Theme.page, 0.45)

    Rectangle {
        anchors.centerIn: parent
        width: Math.max(7 * Theme.step, 0.28 * parent.width)
        height: width
        radius: width / 2
        color: Theme.scrim

        Icon { anchors.centerIn: parent; name: "lock"; size: parent.width / 2; color: Theme.accent }
    }
}
