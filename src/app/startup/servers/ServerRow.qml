import QtQuick
import Dravelin.App
import Dravelin.Ui

Card {
    readonly property var icons: ["nights_stay", "local_fire_department", "castle", "park", "sailing", "star"]
    readonly property var tints: [Theme.accent, Theme.deraz, Theme.independent, Theme.citizen, Theme.gem]
    readonly property color tint: tints[item.sortId % tints.length] ?? Theme.quietText

    width: parent ? parent.width : 0
    height: 19 * Theme.step

    ServerItem {
        id: item
        txtServerName: name
        txtServerLanguage: language
        txtServerRoomCountBusy: load
        btnServerConnect: enter
        txtDetails: details
        rootIconBusy: busy
        slider: bar
    }

    IconBadge {
        id: picture
        anchors { left: parent.left; leftMargin: 3 * Theme.step; verticalCenter: parent.verticalCenter }
        size: Theme.touch
        name: parent.icons[item.sortId % parent.icons.length] ?? "dns"
        color: parent.tint
    }
    Column {
        anchors { left: picture.right; right: enter.left; margins: 3 * Theme.step; verticalCenter: parent.verticalCenter }

        Heading { id: name; width: parent.width }
        PlainLabel { id: language; width: parent.width; size: Theme.remarkSize; quiet: true }
        Item {
            id: busy
            width: parent.width
            height: load.height

            ProgressLine {
                id: bar
                anchors { left: parent.left; right: load.left; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
                height: Theme.step
                tint: picture.color
            }
            PlainLabel { id: load; anchors.right: parent.right; size: Theme.remarkSize; quiet: true }
        }
    }
    MainButton {
        id: enter
        objectName: "enterServer:" + name.text
        anchors { right: parent.right; rightMargin: 3 * Theme.step; verticalCenter: parent.verticalCenter }
        width: 18 * Theme.step
        text: "ورود"
        onClicked: item.Connect()
    }
    PlainLabel { id: details; anchors.fill: enter; visible: text !== ""; color: Theme.danger; bold: true; centered: true }
}
