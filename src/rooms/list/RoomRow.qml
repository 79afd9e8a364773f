import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

Card {
    id: root

    readonly property int widestName: 430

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

    ScenarioEmblem { id: emblem; anchors { left: parent.left; top: parent.top; margins: Theme.gap } width: 16 * Theme.step }
    Row {
        id: title
        anchors { left: emblem.right; leftMargin: Theme.gap; top: emblem.top }
        height: 6 * Theme.step
        spacing: Theme.step

        RichLabel {
            id: name; oneSize: true; width: Math.min(implicitWidth, root.widestName); height: parent.height; clip: true
            size: Theme.headingSize; bold: true
        }
        Icon { id: tick; anchors.verticalCenter: parent.verticalCenter; name: "verified"; size: Theme.textSize; color: Theme.gem }
        Icon { id: lock; anchors.verticalCenter: parent.verticalCenter; name: "lock"; size: Theme.textSize; color: Theme.accent }
        Icon {
            id: competition; objectName: "competition" + room.roomId; anchors.verticalCenter: parent.verticalCenter
            name: "emoji_events"; size: Theme.textSize; color: Theme.cup
        }
    }
    Item {
        anchors { left: title.left; right: remove.visible ? remove.left : enter.left; rightMargin: Theme.step }
        anchors { top: title.bottom; bottom: emblem.bottom }
        clip: true

        Icon { id: person; anchors { left: parent.left; verticalCenter: creator.verticalCenter } name: "person"; size: Theme.textSize; color: Theme.quietText }
        RichLabel {
            id: creator
            oneSize: true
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
