import QtQuick
import Dravelin.Ui

// The groove in which segments lie.
Rectangle {
    implicitHeight: Theme.touch
    radius: Theme.radius
    color: Theme.faded(Theme.page, 0.7)
    border.color: Theme.raised
    border.width: Theme.line
}
