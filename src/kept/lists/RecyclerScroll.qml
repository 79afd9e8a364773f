import QtQuick
import Dravelin.Ui

// The scroll view that a Recycler puts into its element.
ScrollArea {
    property real decelerationRate: 0.5

    anchors.fill: parent
    contentWidth: -1
    flickDeceleration: Math.max(1, -Math.log(Math.max(decelerationRate, 0.001)) * maximumFlickVelocity / 2)
}
