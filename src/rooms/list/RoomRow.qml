import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

Card {
    id: root

    objectName: "room" + room.roomId
    height: emblem.height + 2 * Theme.gap

    RoomItem {
        id: room
        txtRoomName: name
        txtCreatorName: creator
        txtSenario: scenario
        txtUserCount: members
        txtGameCount: games
        txtScore: score
        imgPublic: lock
        imgBlueTick: tick
        imgAchivement: competition
        imgSenario: emblem
        btnConnectToRoom: enter
        btnDelete: remove
        goPhase: playing
    }

    // On the emblem, since beside the name they would take its place.
    component Mark: Rectangle {
        property alias name: icon.name
        property alias tint: icon.color

        width: 4.5 * Theme.step
        height: width
        radius: width / 2
        color: Theme.page

        Icon { id: icon; anchors.centerIn: parent; size: Theme.textSize }
    }

    ScenarioEmblem { id: emblem; anchors { left: parent.left; top: parent.top; margins: Theme.gap } width: 16 * Theme.step }
    Row {
        anchors { right: emblem.right; bottom: emblem.bottom; margins: Theme.step / 2 }
        spacing: Theme.step / 2

        Mark { id: competition; objectName: "competition" + room.roomId; name: "emoji_events"; tint: Theme.cup }
        Mark { id: lock; name: "lock"; tint: Theme.accent }
    }
    Item {
        id: title
        anchors { left: emblem.right; right: members.left; leftMargin: Theme.gap; rightMargin: Theme.step; top: emblem.top }
        height: 6 * Theme.step

        RichLabel {
            id: name; anchors.left: parent.left; height: parent.height; clip: true
            width: Math.min(implicitWidth, parent.width - (tick.visible ? tick.width + Theme.step : 0))
            size: Theme.headingSize; bold: true
        }
        Icon {
            id: tick
            anchors { left: name.right; leftMargin: Theme.step; verticalCenter: parent.verticalCenter }
            name: "verified"; size: Theme.textSize; color: Theme.gem
        }
    }
    Item {
        anchors { left: title.left; right: remove.visible ? remove.left : enter.left; rightMargin: Theme.step }
        anchors { top: title.bottom; bottom: emblem.bottom }
        clip: true

        Icon { id: person; anchors { left: parent.left; verticalCenter: creator.verticalCenter } name: "person"; size: Theme.textSize; color: Theme.quietText }
        RichLabel {
            id: creator
            anchors { left: person.right; right: parent.right; leftMargin: Theme.step / 2 }
            height: parent.height / 2
            clip: true
            size: Theme.remarkSize
            quiet: true
        }
        Row {
            anchors { left: parent.left; bottom: parent.bottom; bottomMargin: Theme.step / 2 }
            spacing: 1.5 * Theme.step

            PlainLabel { id: scenario; width: Math.min(implicitWidth, 20 * Theme.step); size: Theme.remarkSize; bold: true; color: Theme.accent }
            IconFact { id: score; iconName: "star" }
            IconFact { id: games; iconName: "style" }
        }
    }

    IconFact {
        id: members
        anchors { horizontalCenter: enter.horizontalCenter; verticalCenter: title.verticalCenter }
        iconName: "event_seat"
        size: Theme.textSize
        tint: room.isFull ? Theme.danger : Theme.success
    }
    QuietButton {
        id: enter
        objectName: "connectRoom" + room.roomId
        anchors { right: parent.right; rightMargin: Theme.gap; bottom: parent.bottom; bottomMargin: Theme.step }
        width: 15 * Theme.step
        topInset: Theme.step
        bottomInset: Theme.step
        text: "ورود"
        size: Theme.textSize
        tint: Theme.accent
        onClicked: room.Connect()
    }
    Rectangle {
        id: playing
        anchors { fill: enter; topMargin: 2.5 * Theme.step; bottomMargin: 2.5 * Theme.step }
        radius: height / 2
        color: Theme.faded(Theme.independent, 0.14)

        PlainLabel { anchors.fill: parent; text: "در حال بازی"; size: Theme.remarkSize; bold: true; centered: true; color: Theme.independent }
    }
    IconButton {
        id: remove
        objectName: "deleteRoom" + room.roomId
        anchors { right: enter.left; verticalCenter: enter.verticalCenter }
        iconName: "delete"
        iconSize: Theme.margin
        tint: Theme.danger
        onClicked: room.Delete()
    }
}
