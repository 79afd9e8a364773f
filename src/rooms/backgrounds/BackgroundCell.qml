import QtQuick
import Dravelin.Engine
import Dravelin.Rooms
import Dravelin.Ui

Item {
    height: 1.05 * width

    RoomBackgroundCell { button: button; picture: picture; selected: mark; caption: title; locked: lock }
    PlainButton {
        id: button
        anchors.fill: parent
        scale: down ? 0.97 : 1

        Picture { id: picture; anchors.fill: parent; fillMode: Picture.Crop }
        BackgroundLock { id: lock }
        Rectangle {
            anchors.bottom: parent.bottom
            width: parent.width
            height: Theme.iconSize
            color: Theme.scrim

            PlainLabel { id: title; anchors.fill: parent; size: Theme.remarkSize; centered: true }
        }
        RoundedCorners { ground: Theme.page }
        Rectangle {
            id: mark
            anchors.fill: parent
            radius: Theme.radius
            color: "transparent"
            border.width: 2 * Theme.line
            border.color: Theme.accent

            Icon { anchors { left: parent.left; top: parent.top; margins: Theme.step } name: "check_circle"; color: Theme.accent }
        }
    }
}
