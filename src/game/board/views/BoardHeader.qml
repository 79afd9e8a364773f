import QtQuick
import Dravelin.Game
import Dravelin.Media
import Dravelin.Ui

// The top of the board: day or night, who speaks and for how long, and the player's own role.
Item {
    id: root

    required property GamePlayManager board
    property bool isPlayer
    // A player's role is withdrawn while the link is down.
    readonly property bool showsRole: isPlayer && roleName.text !== ""
    readonly property alias timer: timer
    readonly property alias clock: clock
    readonly property alias caption: caption
    readonly property alias day: day
    readonly property alias rolePicture: rolePicture
    readonly property alias roleCard: roleCover.controller
    // In a vote, whoever it is about has the floor without a turn to end.
    readonly property bool isAccused: board.hasFloor && !board.canSkip && caption.text === "رأی‌گیری"
    readonly property color tint: board.isNight ? Theme.independent : Theme.accent

    signal roleClicked

    height: 15 * Theme.step

    Rectangle {
        anchors { fill: parent; topMargin: -radius }
        radius: 2 * Theme.radius
        color: Theme.faded(Theme.page, 0.9)
    }
    Item {
        id: phase
        anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        width: 23 * Theme.step
        height: Theme.touch

        IconBadge {
            id: sky
            anchors { left: parent.left; verticalCenter: parent.verticalCenter }
            name: root.board.isNight ? "bedtime" : "wb_sunny"
            size: 9 * Theme.step
            color: root.tint
        }
        Column {
            anchors { left: sky.right; right: parent.right; leftMargin: Theme.step; verticalCenter: parent.verticalCenter }

            PlainLabel { width: parent.width; text: root.board.isNight ? "شب" : "روز"; size: Theme.remarkSize; quiet: true }
            Heading { id: day; width: parent.width; visible: text !== ""; color: root.tint }
        }
    }
    Column {
        anchors { left: phase.right; right: role.left; verticalCenter: parent.verticalCenter }

        // Between two turns no clock runs.
        Heading { id: timer; width: parent.width; opacity: text === "0" ? 0 : 1; text: "0"; size: Theme.titleSize; centered: true }
        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: Theme.step

            PlainLabel { id: caption; size: Theme.remarkSize; quiet: true }
            PlainLabel { visible: speaker.visible; text: "·"; size: Theme.remarkSize; quiet: true }
            RichLabel {
                id: speaker
                width: Math.min(implicitWidth, 24 * Theme.step)
                visible: root.board.speaker >= 0
                source: root.isAccused ? "شما" : root.board.hasFloor ? "نوبت شماست" : root.board.speakerName
                size: Theme.remarkSize
                color: Theme.accent
                bold: true
            }
        }
    }
    FillTrack {
        id: clock
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; leftMargin: 2 * Theme.radius; rightMargin: anchors.leftMargin }
        height: Theme.step / 2
        visible: share > 0
        tint: root.tint
    }
    ButtonBase {
        id: role
        objectName: "roleHelp"
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        width: phase.width
        onClicked: root.roleClicked()

        background: Card { raised: role.down }

        SelfRolePicture {
            id: rolePicture
            anchors { right: parent.right; rightMargin: Theme.step; verticalCenter: parent.verticalCenter }
            width: height * 3 / 4
            height: parent.height - Theme.gap
            title: roleName
        }
        RoleCover { id: roleCover; anchors { fill: rolePicture; margins: -Theme.step } visible: root.showsRole }
        Icon { anchors.centerIn: rolePicture; visible: !root.showsRole; name: "menu_book"; color: Theme.quietText }
        Column {
            anchors { left: parent.left; right: rolePicture.left; margins: Theme.step; verticalCenter: parent.verticalCenter }

            PlainLabel {
                width: parent.width
                text: root.showsRole ? "نقش شما" : "نقش‌ها"
                size: Theme.remarkSize
                quiet: true
                centered: true
            }
            FittedLabel {
                id: roleName
                width: parent.width
                visible: root.showsRole && !roleCover.covers
                size: Theme.remarkSize
                bold: true
                centered: true
                leastSize: Theme.step
            }
        }
    }
}
