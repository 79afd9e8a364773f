import QtQuick
import Dravelin.Media
import Dravelin.Ui

// One of the first three: the player above a step that is as high as the place is good. Its children stand on the step.
SocialRowButton {
    id: root

    default property alias facts: column.data
    property int place: 1
    readonly property color metal: [Theme.cup, Theme.silver, Theme.bronze][place - 1]
    readonly property alias avatar: picture
    readonly property alias nameLabel: name

    objectName: "podium" + place
    anchors.bottom: parent ? parent.bottom : undefined
    width: 26 * Theme.step
    height: parent ? parent.height : 0
    scale: down ? 0.97 : 1

    Rectangle {
        anchors { horizontalCenter: parent.horizontalCenter; bottom: name.top; bottomMargin: Theme.gap }
        width: (root.place === 1 ? 20 : 16) * Theme.step
        height: width
        radius: width / 2
        color: root.metal

        PlayerAvatar { id: picture; anchors.centerIn: parent; width: parent.width - 1.5 * Theme.step }
        Rectangle {
            anchors { horizontalCenter: parent.horizontalCenter; verticalCenter: parent.bottom; verticalCenterOffset: -Theme.step }
            width: Theme.iconSize
            height: width
            radius: width / 2
            color: root.metal

            PlainLabel { anchors.centerIn: parent; text: root.place; bold: true; color: Theme.accentText }
        }
    }
    RichLabel { id: name; anchors { bottom: step.top; bottomMargin: Theme.step } width: parent.width; bold: true; centered: true }
    Rectangle {
        id: step
        anchors.bottom: parent.bottom
        width: parent.width
        height: (23 - 3 * root.place) * Theme.step
        radius: Theme.radius
        gradient: Gradient {
            GradientStop { position: 0; color: Theme.faded(root.metal, 0.4) }
            GradientStop { position: 1; color: Theme.faded(root.metal, 0.04) }
        }

        Column { id: column; y: 1.5 * Theme.step; width: parent.width; spacing: Theme.step }
    }
}
