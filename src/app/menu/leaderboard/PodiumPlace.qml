import QtQuick
import QtQuick.Templates as T
import Dravelin.App
import Dravelin.Media
import Dravelin.Ui

// One of the first three: the player above a step that is as high as the place is good.
T.AbstractButton {
    id: root

    property int place: 1
    readonly property color metal: [Theme.cup, Theme.silver, Theme.bronze][place - 1]

    signal chosen(int userId)

    objectName: "podium" + place
    anchors.bottom: parent ? parent.bottom : undefined
    width: 26 * Theme.step
    height: parent ? parent.height : 0
    scale: down && entry.userId > 0 ? 0.97 : 1
    onClicked: if (entry.userId > 0) chosen(entry.userId)

    LeaderboardItemTop { id: entry; deliveredAvatar: avatar; txtDisplayname: name; txtWin: wins; txtCup: cups }
    Rectangle {
        id: ring
        anchors { horizontalCenter: parent.horizontalCenter; bottom: name.top; bottomMargin: Theme.gap }
        width: (root.place === 1 ? 20 : 16) * Theme.step
        height: width
        radius: width / 2
        color: root.metal

        PlayerAvatar { id: avatar; anchors.centerIn: parent; width: parent.width - 1.5 * Theme.step }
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

        CurrencyChip { id: cups; anchors { horizontalCenter: parent.horizontalCenter; top: parent.top; topMargin: 1.5 * Theme.step } kind: CurrencyChip.Cup }
        WinCount { id: wins; anchors { horizontalCenter: parent.horizontalCenter; top: cups.bottom; topMargin: Theme.step } }
    }
}
